#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/visuals.h"
#include "game/data/rewards.h"

#include <functional>
#include <span>

class Text;

/// Says in one line which gift boxes and items now wait for the player in the garage. For those that aren't presented.
void TellStored(std::span<const Reward> rewards);

/// Presents rewards that the player has just been given, one after another, out of a box of type `from`. Only mentions gift boxes,
/// which the player opens later, and leaves out rewards that clear a road. Calls `onClose` when the player has seen everything, unless
/// there is a new car: then the player sees it in the garage. If there is nothing to present, returns false and never calls `onClose`.
bool PresentRewards(std::span<const Reward> rewards, Reward::BoxType from, std::function<void()> onClose);

/// The tile of a reward, which is locked, available or taken.
class GiftTile : public Component {
public:
    enum class State { Closed, Open, Taken };

    void ShowReward(const Reward& reward, const std::string& amount);
    /// Sets the state of the tile. Call after `ShowReward`.
    void SetState(State state);
    /// Plays the animation of taking the reward.
    void Pop();
    const Image& Picture() const { return *_picture; }

    FIELDS_OF(Component, _tile, _picture, _count, _animator, _iconSize, _pictureSize)

protected:
    Ref<Box> _tile;
    Ref<Image> _picture;
    Ref<Text> _count;
    Ref<Animator> _animator; // flags: is_LOCKED, is_ACTIVE, is_COLLECTED; trigger: is_TAKEN

private:
    float _iconSize = 84, _pictureSize = 150; // icons fill their area, pictures of models have a margin
};
