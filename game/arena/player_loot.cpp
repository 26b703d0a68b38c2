#include "game/arena/player_loot.h"

#include "engine/scene/frame.h"
#include "engine/sound/sound.h"
#include "game/data/config/game_constants.h"
#include "game/hud/hud_facade.h"
#include "game/hud/hud_results_arena.h"
#include "game/level/car_stand.h"
#include "game/shell/game.h"

COMPONENT(AnimatorPlayerLootEvents)
COMPONENT(PlayerLootController)

static const bool resets = Frame::AddCallback(Frame::Stage::Reset, PlayerLootController::Reset);

Reward PlayerLootController::Model::Won() const {
    const Reward& drawn = Rewards.at(size_t(WinRewardIndex));
    return ::Rewards::From(drawn.enumType, drawn.quantity, drawn.id);
}

void PlayerLootController::OnFirstFrame() {
    if (!_model) { // the scene was opened without a match, so there is nothing to win
        Start(Leave(0));
        return;
    }
    for (size_t i = 0; i < _model->Rewards.size() && i < _lootBoxes.size(); ++i) {
        const Model::Reward& reward = _model->Rewards[i];
        _lootBoxes[i]->StatesController().onChenged().Add(*this, [this, i](LootBox::States state) { OnChengeLootState(state, i); });
        _lootBoxes[i]->SetReward(Rewards::From(reward.enumType, reward.quantity, reward.id));
    }
    _ui->Init();
    _ui->onClickTake.Add(*this, [this](int box) { Take(box); });
    _animatorEvents->onWinnerEnd.Add(*this, [this] { Start(Strike()); });
    _animatorEvents->onStrikeEnd.Add(*this, [this] { Start(ShowLoot()); });
    _animatorEvents->onShuffleEnd.Add(*this, [this] { LetChoose(); });
    GenerateCar(_model->WinnerCarId, *_placeHolderPlayerWinner);
    GenerateCar(_model->LooserCarId, *_placeHolderPlayerLooser);
    if (const auto* hud = Scenes::FindFirst<HUD_Facade>(Scenes::Which::All); hud && hud->ArenaResults()) hud->ArenaResults()->Hide();
    Start(Win());
}
void PlayerLootController::GenerateCar(const std::shared_ptr<GamePlayPlayerModel>& team, Transform& placeHolder) {
    if (team && team->Player) PutOnStand(*team->Player, placeHolder);
}

Routine PlayerLootController::Win() {
    co_await Seconds(_delayToWin);
    _animator->SetBool("is_WIN", true);
    _ui->StateWin();
}
Routine PlayerLootController::Strike() {
    co_await Seconds(_delayToStrike);
    _animator->SetBool("is_STRIKE", true);
    _ui->StateStrike();
}
Routine PlayerLootController::ShowLoot() {
    co_await Seconds(2.5f);
    for (size_t i = 0; i < _lootBoxes.size(); ++i) {
        _lootBoxes[i]->StatesController().DoState(LootBox::States::Show);
        Sound::PlayOnce("event:/UI/rank_step", "position", float(i) / float(_lootBoxes.size()));
        co_await Seconds(0.2f);
    }
    co_await Seconds(0.8f);
    for (const auto& box : _lootBoxes) box->StatesController().DoState(LootBox::States::Hide);
    co_await Seconds(_delayToShuffle);
    _animator->SetTrigger("is_SHUFFLE");
}
void PlayerLootController::LetChoose() {
    _onShuffleEnd = true;
    _ui->ShowTakesButtons();
}

void PlayerLootController::OnChengeLootState(LootBox::States state, size_t box) {
    if (state == LootBox::States::Hide) _ui->texts.at(box)->Hide();
    else if (_lootBoxes[box]->Content().count > 1) Start(ShowAmount(box));
}
Routine PlayerLootController::ShowAmount(size_t box) {
    co_await Seconds(0.4f);
    _ui->texts.at(box)->SetText("×" + std::to_string(_lootBoxes[box]->Content().count));
    _ui->texts[box]->Show();
}

void PlayerLootController::Take(int box) {
    if (_isClickedTaked || !_onShuffleEnd) return;
    _isClickedTaked = true;
    _ui->HideTakesButtons();
    LootBox& taken = *_lootBoxes.at(size_t(box));
    taken.SetReward(_model->Won());
    taken.StatesController().DoState(LootBox::States::Taken);
    Sound::PlayOnce("event:/UI/box_open");
    Start(Leave(3));
}
Routine PlayerLootController::Leave(float seconds) {
    co_await Seconds(seconds);
    Game::LoadScene(Game::Scenes::ArenaLobby);
}
