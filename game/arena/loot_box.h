#pragma once

#include "game/data/rewards.h"
#include "game/ui/states_controller.h"

/// Creates models for display only.
namespace AbstractFactoryOnlyArt {
/// Creates the model of a car, an item or a resource, centered on `parent`. Throws for other rewards.
void Create(const Reward& reward, Transform& parent);
}

/// One of the boxes from which the player picks a prize after a won match.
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
