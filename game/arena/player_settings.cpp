#include "game/arena/player_settings.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/ui/text_widget.h"
#include "game/arena/users.h"

COMPONENT(ItemPlayerIco)
COMPONENT(PlayerSettingsModal)

void ItemPlayerIco::OnCreated() {
    _btn->onClick.Add(*this, [this] { onClick(); });
}
void ItemPlayerIco::Show(const std::string& picture, const std::string& frameColor, States state) {
    _avatar->Show(picture, frameColor);
    _states.DoState(state);
}

void PlayerSettingsModal::OnCreated() {
    _inputName->maxLetters = LeaguesConfig::Instance().CountCharsInName;
    _inputName->onChanged.Add(*this, [this](const std::string& name) { OnNameChanged(name); });
    for (const auto& button : {_btnShade, _btnOk})
        if (button) button->onClick.Add(*this, [this] { Hide(); });
    if (!_avatar) _inputName->onSubmit.Add(*this, [this](const std::string&) { Hide(); });
}

void PlayerSettingsModal::Show() {
    AbstractModal::Show();
    _nameBefore = Progress::user().name;
    UpdateVisual();
    if (!_avatar && !Input::HasFingers()) _inputName->Propose(); // not on phones, where the keyboard would cover the dialog
}

void PlayerSettingsModal::UpdateVisual() {
    auto& user = Progress::user();
    if (_inputName->Value() != user.name.value_or("")) _inputName->SetValue(user.name.value_or(""));
    if (!_avatar) return;
    _avatar->Show(*GameBase::usersRepository().GetCurrent());
    _txtBattlesNum->SetText(std::to_string(user.allKills));
    _txtWinsNum->SetText(std::to_string(user.wins));
    const auto& icons = UsersIconsConfig::Instance();
    Fill(_avasItems, icons.AvaDatas(), user.avaDatas, user.avaId);
    Fill(_framesItems, icons.FramesDatas(), user.framesDatas, user.frameId);
}

void PlayerSettingsModal::Fill(Icons& items, const std::vector<UsersIconsConfig::Data>& rows, const Progress::User::Icons& saved, int& chosen) {
    const auto player = GameBase::usersRepository().GetCurrent();
    const bool areFrames = &items == &_framesItems;
    items.DestroyAll();
    for (const auto& row : rows) {
        const auto record = Progress::User::GetById(saved, row.id);
        const bool isUnlocked = record && record->isUnlocked;
        ItemPlayerIco& item = items.CreateNewItem();
        item.Show(areFrames ? player->Ico() : row.ico, areFrames ? row.ico : player->IcoFrame(),
                  !isUnlocked        ? ItemPlayerIco::States::Locked
                  : row.id == chosen ? ItemPlayerIco::States::Active
                                     : ItemPlayerIco::States::Passive);
        if (!isUnlocked) continue;
        item.onClick.Add(*this, [this, &chosen, id = row.id] {
            chosen = id;
            onChanged();
            UpdateVisual();
        });
    }
}

void PlayerSettingsModal::OnNameChanged(const std::string& newName) {
    Progress::user().name = Trim(newName).empty() ? _nameBefore : newName; // an empty name restores the old one
    onChanged();
}
