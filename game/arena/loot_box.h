#pragma once

#include "game/data/rewards.h"
#include "game/ui/states_controller.h"

/// Models that are only looked at.
namespace AbstractFactoryOnlyArt {
/// Puts that of a car, an item or a resource into the middle of `place`. Throws for anything else.
void Create(const Reward& reward, Transform& place);
}

/// A box of the loot, and what lies in it.
class LootBox : public Component {
public:
    CLASS_ENUM(States, Show, Hide, Taken)

    void SetReward(const Reward& reward);
    const Reward& Content() const { return _content; }
    IStatesController<States>& StatesController() { return _statesController; }

    FIELDS_OF(Component, _itemPlaceHolder, _statesController)

private:
    Ref<Transform> _itemPlaceHolder;
    ::StatesController<States> _statesController{{{States::Show, std::make_shared<AnimState>("is_SHOW")},
                                                  {States::Hide, std::make_shared<NoneAnimState>()},
                                                  {States::Taken, std::make_shared<AnimState>("is_TAKEN")}}};
    Reward _content;
};
