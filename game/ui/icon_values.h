#pragma once

#include "engine/ui/widget.h"

#include <string>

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

/// An icon with a value.
class ItemIcoValue : public Component {
public:
    virtual void SetIco(std::string picture);
    /// Shows an avatar with its background and frame: the bare icon would look like the car itself.
    void SetAvatar(const std::string& picture);
    virtual void SetText(const std::string& text);
    FIELDS_OF(Component, _ico, _txt)

private:
    Ref<Image> _ico;
    Ref<Text> _txt;
};
