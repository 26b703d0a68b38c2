#pragma once

#include "game/contracts/game_states.h"
#include "game/data/config/leagues.h"
#include "game/data/progress/profile.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/states_controller.h"
#include "game/ui/user_views.h"

/// An avatar or frame that the player can choose, has chosen, or hasn't unlocked.
class ItemPlayerIco : public Component {
public:
    CLASS_ENUM(States, Locked, Active, Passive)

    Event<> onClick;
    void Show(const std::string& picture, const std::string& frameColor, States state);

    FIELDS_OF(Component, _btn, _avatar, _states)

protected:
    void OnCreated() override;

private:
    Ref<Button> _btn;
    Ref<UserAvatar> _avatar;
    StatesController<States> _states{{{States::Locked, std::make_shared<AnimState>("is_LOCKED")},
                                      {States::Active, std::make_shared<AnimState>("is_ACTIVE")},
                                      {States::Passive, std::make_shared<AnimState>("is_PASSIVE")}}};
};

/// The player's arena profile: name, avatar, frame and statistics. Changes are saved immediately. The first visit opens a smaller
/// version that asks only for the name.
class PlayerSettingsModal : public AbstractModal {
public:
    Event<> onChanged;

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::PlayerSettings; }
    /// The first visit's name dialog leaves the top bar as it is.
    std::optional<TopBarParts> BarParts() const override { return _avatar ? std::optional(TopBarParts()) : std::nullopt; }
    void Show() override;

    FIELDS_OF(AbstractModal, _btnShade, _btnOk, _inputName, _avatar, _txtBattlesNum, _txtWinsNum, _avasItems, _framesItems)

protected:
    void OnCreated() override;

private:
    using Icons = IerarchyItems<ItemPlayerIco>;

    void UpdateVisual();
    void OnNameChanged(const std::string& newName);
    /// `chosen` is the field of the profile that holds the choice.
    void Fill(Icons& items, const std::vector<UsersIconsConfig::Data>& rows, const Progress::User::Icons& saved, int& chosen);

    Ref<Button> _btnShade, _btnOk;
    Ref<TextInput> _inputName;
    Ref<UserAvatar> _avatar;
    Ref<Text> _txtBattlesNum, _txtWinsNum;
    Icons _avasItems, _framesItems;
    std::optional<std::string> _nameBefore;
};
