#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/visuals.h"
#include "game/data/rewards.h"

#include <functional>
#include <span>

class Text;

/// Shows the player what he was given before, one after another; `from` is the box that it comes out of. Gift boxes aren't shown:
/// they simply lie among his boxes. `onClose` runs when he has seen it all, unless a car leads him to the garage's cars. It never runs
/// when false comes back: then there was nothing to show.
bool PresentRewards(std::span<const Reward> rewards, Reward::BoxType from, std::function<void()> onClose);

/// A reward that is closed, may be taken, or was taken.
class GiftTile : public Component {
public:
    enum class State { Closed, Open, Taken };

    void ShowReward(const Reward& reward, const std::string& amount);
    /// For the reward that was shown last.
    void SetState(State state);
    /// What it shows was taken.
    void Pop();
    const Image& Picture() const { return *_picture; }

    FIELDS_OF(Component, _tile, _picture, _count, _animator, _iconSize, _pictureSize)

protected:
    Ref<Box> _tile;
    Ref<Image> _picture;
    Ref<Text> _count;
    Ref<Animator> _animator; // is_LOCKED, is_ACTIVE, is_COLLECTED; is_TAKEN plays once

private:
    float _iconSize = 84, _pictureSize = 150; // icons fill their field, pictures of models have air around them
};
