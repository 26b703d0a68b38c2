#include "game/hud/hud_pvp.h"

#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/visuals.h"
#include "game/actors/name_plates.h"
#include "game/contracts/items.h"
#include "game/data/config/equipment.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_PVP_Player_Revive)
COMPONENT(HUD_Player)
COMPONENT(HUD_Arena_Journal_Item)
COMPONENT(HUD_Arena_Journal)
COMPONENT(HUD_PVP)

void HUD_PVP_Player_Revive::ShowRevive(float time) {
    Object().SetActive(true);
    if (_objShadow) _objShadow->SetActive(true);
    _counting.Stop();
    _counting = Start(Count(time));
}
Routine HUD_PVP_Player_Revive::Count(float time) {
    for (float left = time; left > 0; left -= Time::Delta()) {
        if (_imgFillProgress) _imgFillProgress->SetFill(left / time);
        _txtRevive->SetText(std::to_string(int(left) + (left > float(int(left)))));
        co_await NextFrame();
    }
    if (_objShadow) _objShadow->SetActive(false);
    Object().SetActive(false);
}

void HUD_Player::SetModel(std::shared_ptr<GamePlayPlayerModel> model, Teams myTeam) {
    _model = std::move(model);
    _isPlayer = _model->Team == myTeam;
    _width = _plate->size.x;
    _plate->style = _isPlayer ? "Bone" : "pane";
    _userPanel->SetModel(_model->userData);
    _face->SetPicture(_model->Face());
    _userPanel->TxtName().color = _isPlayer ? _colorPlayer : _colorEnemy;
    _model->onAddedKills.Add(*this, [this](int) { UpdateKills(); });
    _model->onDeathTimer.Add(*this, [this](float seconds) { _hudPvpPlayerRevive->ShowRevive(seconds); });
    _hudPvpPlayerRevive->Object().SetActive(false);
}
void HUD_Player::UpdateKills() { _txtKills->SetText(std::to_string(GetKils())); }
void HUD_Player::UpdateVisual(bool isFirst) {
    _userPanel->SwitchTo(isFirst);
    _userPanel->UpdateVisual();
    _plate->size.x = isFirst ? _widthOfFirst : _width;
    _txtPlace->SetText(std::to_string(GetTransform().SiblingIndex() + 1));
    UpdateKills();
    if (!_model->Player) return;
    if (auto* plate = _model->Player->Object().GetInChildren<ActorHPBarArena>()) plate->UpdateVisual(_model->Kills, isFirst);
}

void HUD_Arena_Journal_Item::Init(const std::string& nameKiller, const std::string& nameKilled, VariableKillerAndKilled whoKiller,
                                  EquipmentType type) {
    using Who = VariableKillerAndKilled;
    if (type != EquipmentType::None) Pictures::Show(*_icoMurderWeapon, EquipmentsManager::GetEquipmentIcoArena(type));
    _txtNameKiller->SetTypedText(nameKiller);
    _txtNameKilled->SetTypedText(nameKilled);
    const bool isSuicide = whoKiller >= Who::SuicidePlayer;
    _txtNameKiller->Object().SetActive(!isSuicide);
    _txtNameKiller->color = whoKiller == Who::PlayerEnemy ? _colorPlayer : whoKiller == Who::TeammateEnemy ? _colorTeammate : _colorEnemy;
    _txtNameKilled->color = whoKiller == Who::EnemyPlayer || whoKiller == Who::SuicidePlayer       ? _colorPlayer
                            : whoKiller == Who::EnemyTeammate || whoKiller == Who::SuicideTeammate ? _colorTeammate
                                                                                                   : _colorEnemy;
    _animatorShow->SetBool(AnimatorParams::IsOn, true);
}
void HUD_Arena_Journal::AddNewItem(const std::string& nameKiller, const std::string& nameKilled,
                                   HUD_Arena_Journal_Item::VariableKillerAndKilled whoKiller, EquipmentType type) {
    SceneObject& made = Templates::Copy(_journalItem->Object(), _journalItem->GetTransform().Parent());
    made.SetActive(true);
    made.GetTransform().SetSiblingIndex(0);
    made.Get<HUD_Arena_Journal_Item>()->Init(nameKiller, nameKilled, whoKiller, type);
}

void HUD_PVP::Show() {
    Panel::Show();
    _players.front()->Object().SetActive(false);
}
void HUD_PVP::Hide() {
    Panel::Hide();
    for (const auto& player : _players) player->Object().SetActive(false);
}
void HUD_PVP::SetModel(Model model) {
    _model = std::move(model);
    for (size_t i = 0; i < _model.gamePlayPlayerModels.size(); ++i) {
        if (i == _players.size()) {
            HUD_Player& first = *_players.front();
            _players.push_back(Templates::Copy(first.Object(), first.GetTransform().Parent()).Get<HUD_Player>());
        }
        _players[i]->Object().SetActive(true);
        _players[i]->SetModel(_model.gamePlayPlayerModels[i], MyTeams);
        if (_players[i]->IsPlayer())
            _model.gamePlayPlayerModels[i]->onDeathTimer.Add(*this, [this](float seconds) { _ownWreck->ShowRevive(seconds); });
    }
}
void HUD_PVP::UpdateVisual() {
    for (const auto& player : _players) player->UpdateVisual(false);
}
void HUD_PVP::SetLastSeconds() {
    static constexpr uint32_t IsLate = NameId("is_LATE");
    _animatorTimeLeft->SetBool(IsLate, true);
}
void HUD_PVP::SetEndingAnim() {
    static constexpr uint32_t IsEnding = NameId("is_ENDING");
    if (_animatorTimeLeft->GetBool(IsEnding)) return;
    _animatorTimeLeft->SetBool(IsEnding, true);
    if (_endingSound) _endingSound->Play();
}
void HUD_PVP::End() {
    if (_endingSound) _endingSound->Stop();
    _ownWreck->Object().SetActive(false);
}
void HUD_PVP::SetLeader(Teams) {
    auto order = _players;
    std::ranges::stable_sort(order, [](const auto& a, const auto& b) {
        return a->GetKils() != b->GetKils() ? a->GetKils() > b->GetKils() : a->IsPlayer() && !b->IsPlayer();
    });
    for (size_t rank = 0; rank < order.size(); ++rank) order[rank]->GetTransform().SetSiblingIndex(int(rank));
    for (size_t rank = 0; rank < order.size(); ++rank) order[rank]->UpdateVisual(rank == 0);
}
