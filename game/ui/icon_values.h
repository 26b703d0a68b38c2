#pragma once

#include "engine/ui/widget.h"

#include <string>

class UserAvatar;

/// An icon with a count.
class UIItemCount : public Component {
public:
    virtual void SetCount(int count) { SetCount(std::to_string(count)); }
    virtual void SetCount(const std::string& count);
    virtual void SetSprite(std::string picture);
    FIELDS_OF(Component, _txtCount, _img)

private:
    Ref<Text> _txtCount;
    Ref<Image> _img;
};

class ItemIcoValue : public Component {
public:
    virtual void SetIco(std::string picture);
    /// Shows an avatar with its background and frame. Avatars are pictures of cars: without a frame, it would look as if the car
    /// itself were the reward.
    void SetAvatar(const std::string& picture);
    /// Shows a frame around a faded avatar.
    void SetFrame(const std::string& color, const std::string& avatar);
    virtual void SetText(const std::string& text);
    FIELDS_OF(Component, _ico, _txt)

private:
    UserAvatar& MakeAvatar();

    Ref<Image> _ico;
    Ref<Text> _txt;
};
