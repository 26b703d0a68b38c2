#pragma once

#include "engine/scene/scene_object.h"
#include "game/data/rewards.h"

#include <string>
#include <vector>

/// The stand on which everything is seen that is won: a box that opens, and what comes out of it.
class RewardStand : public Component {
public:
    /// Makes the models of what will be shown soon, without holding the game up.
    void Prepare(Reward::BoxType box, const std::vector<Reward>& rewards) const;
    /// A closed box, which opens by itself. A key turns in its lock before, if one was used.
    void ShowBox(Reward::BoxType type, bool openWithKey);
    /// Over the box, a card beside the car that it is for; a car stands in the box's place.
    void ShowReward(const Reward& reward);
    void HideReward();
    void Clear();

    FIELDS_OF(Component, _looks, _box, _reward, _beside, _above, _carPlace)

private:
    /// Of a kind that has no table of its own.
    struct Look {
        Reward::Type type{};
        std::string art;
        Color color;
        FIELDS(type, art, color)
    };
    /// Returns the object that holds the model.
    SceneObject& Put(const Transform& place, const std::string& art, Color color, const std::string& amount = "");
    const Look& LookOf(Reward::Type type) const;
    // The templates that show them; of a card, its car.
    static std::string ArtOf(Reward::BoxType box);
    std::string ArtOf(const Reward& reward) const;

    std::vector<Look> _looks;
    Ref<SceneObject> _box, _reward; ///< copied for each that is shown
    Ref<Transform> _beside, _above, _carPlace;
    Ref<SceneObject> _shownBox;
    std::vector<Ref<SceneObject>> _shownRewards;
};
