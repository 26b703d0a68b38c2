#pragma once

#include "engine/scene/scene_object.h"
#include "game/data/rewards.h"

#include <string>
#include <vector>

/// The stand that presents what the player has won: a box that opens, and the rewards from it.
class RewardStand : public Component {
public:
    /// Builds models on worker threads before they are shown.
    void Prepare(Reward::BoxType box, const std::vector<Reward>& rewards) const;
    /// Shows a closed box, which opens by itself; with `openWithKey` a key turns in its lock first.
    void ShowBox(Reward::BoxType type, bool openWithKey);
    /// Shows a reward above the box. Upgrade cards have their car beside them; a car takes the place of the box.
    void ShowReward(const Reward& reward);
    void HideReward();
    void Clear();

    FIELDS_OF(Component, _looks, _box, _reward, _beside, _above, _carPlace)

private:
    /// Model and color of a reward type that has no table of its own.
    struct Look {
        Reward::Type type{};
        std::string art;
        Color color;
        FIELDS(type, art, color)
    };
    /// Returns the object that holds the model.
    SceneObject& Put(const Transform& anchor, const std::string& art, Color color, const std::string& amount = "");
    const Look& LookOf(Reward::Type type) const;
    // Return the template of the model to show; for upgrade cards, the model of their car.
    static std::string ArtOf(Reward::BoxType box);
    std::string ArtOf(const Reward& reward) const;

    std::vector<Look> _looks;
    Ref<SceneObject> _box, _reward; ///< originals, copied for each box and reward shown
    Ref<Transform> _beside, _above, _carPlace;
    Ref<SceneObject> _shownBox;
    std::vector<Ref<SceneObject>> _shownRewards;
};
