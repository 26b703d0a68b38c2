#pragma once

#include "game/contracts/users.h"
#include "game/ui/panel.h"

#include <memory>

/// A user's avatar, in the frame that they chose.
class UserAvatar : public Component {
public:
    void Show(const IUserData& user) { Show(user.Ico(), user.IcoFrame()); }
    void Show(const std::string& picture, const std::string& frameColor);
    /// Fades the picture and widens the frame, to present the frame itself. Call once.
    void EmphasizeFrame();
    FIELDS_OF(Component, Ground, Picture, Frame)

protected:
    void OnCreated() override;

private:
    Ref<Box> Ground;
    Ref<Image> Picture;
    Ref<Box> Frame;
};

/// A user's avatar and name, optionally with a button.
class UserPanel : public AnimPanel {
public:
    Event<> onClick;

    void SetModel(std::shared_ptr<IUserData> userData) { _userData = std::move(userData); }
    void UpdateVisual();
    Text& TxtName() const { return *_txtName; }

    FIELDS_OF(AnimPanel, _avatar, _txtName, _btn)

protected:
    void OnCreated() override;

private:
    Ref<UserAvatar> _avatar;
    Ref<Text> _txtName;
    Ref<Button> _btn;
    std::shared_ptr<IUserData> _userData;
};
