#include "game/tutorial/tutorial_start_level.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "game/actors/car_enemy.h"
#include "game/cinematics/cinematic_car.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/level/arrow_to_target.h"
#include "game/level/camera_controller.h"
#include "game/services/cloud_save_manager.h"
#include "game/services/story_steps.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

COMPONENT(TutorialPlayerTriggers)
COMPONENT(TutorialCameraAnimProjector)
COMPONENT(Tutorial_StartLevel)

namespace {
/// Sets whether all lessons of the map and the garage count as completed.
void SetLearned(bool isComplete) {
    for (const auto& pattern : Progress::tutorial().patterns) pattern->isComplete = isComplete;
}
}

void TutorialPlayerTriggers::Init(std::function<void()> onBomb, std::function<void()> onTurbo) {
    _triggerEnemyBomb->onTriggerEnterEnemyAction.Add(*this, [onBomb](Collider&, Car_Enemy&) { onBomb(); });
    _triggerEnemyTurbo->onTriggerEnterEnemyAction.Add(*this, [onTurbo](Collider&, Car_Enemy&) { onTurbo(); });
}

void TutorialCameraAnimProjector::ShowAnimByType(TypeAnim type) {
    Object().SetActive(type != TypeAnim::Disabled);
    animator->SetBool("is_CONTROLLS", type == TypeAnim::Controlls);
    animator->SetBool("is_BOMB", type == TypeAnim::Bomb);
    animator->SetBool("is_TURBO", type == TypeAnim::Turbo);
    animator->SetEnabled(true);
    if (std::exchange(_isSteered, false)) _car->GetTransform().SetLocalRotation(Quat()); // the next demo starts with the car facing forward
    _aim.reset();
}
void TutorialCameraAnimProjector::OnFrame() {
    constexpr float Near = 0.5f, BeforeCrate = 3.4f, // units
        Speed = 2.5f, Back = -1.5f,                  // units per second
        Around = 180;                                // degrees
    if (!Screen || !animator->GetBool("is_CONTROLLS")) return;
    Transform& car = _car->GetTransform();
    if (const auto aim = HUD_Pointing::Aim(car.Position().y)) {
        _aim = car.Parent()->InverseTransformPoint(*aim); // kept after the click, so that the button needn't be held
        _aim->z = std::min(_aim->z, BeforeCrate);
    }
    const bool left = Screen->HoldsLeft(), right = Screen->HoldsRight();
    const Vec3 toAim = _aim.value_or(car.LocalPosition()) - car.LocalPosition();
    if (left && right) Drive(0, Back);
    else if (left || right) Drive(left ? -Around : Around, Speed);
    else if (toAim.Length() > Near) Drive(SignedAngle(car.LocalRotation() * Vec3::Forward(), toAim, Vec3::Up()), Speed);
}
void TutorialCameraAnimProjector::Drive(float angle, float speed) {
    const float maxTurn = 200 * Time::Delta(); // in this frame, in degrees
    Transform& car = _car->GetTransform();
    animator->SetEnabled(false);
    _isSteered = true;
    car.SetLocalRotation(Quat::AngleAxis(std::clamp(angle, -maxTurn, maxTurn), Vec3::Up()) * car.LocalRotation());
    car.SetLocalPosition(car.LocalPosition() + car.LocalRotation() * Vec3::Forward() * speed * Time::Delta());
}

void Tutorial_StartLevel::OnCreated() { CinematicCar::PrepareAll(tutorialCameraAnimProjector->Object()); }

Routine Tutorial_StartLevel::Begin() {
    Progress::game().isSkippedTutorial = false;
    Progress::settings().TypeControll = 1; // the set of buttons that the tutorial explains
    LogStoryStep("01_level0_start");
    for (; !_player || !_hud; co_await NextFrame()) { // the car and the HUD are created in different frames
        _levelController = Level_Controller::Instance();
        _player = _levelController ? _levelController->Player() : nullptr;
        _hud = Scenes::FindFirst<HUD_Facade>(Scenes::Which::All);
    }
    Prepare();
    CloudSaveManager::ConnectTo(_hud->GetTransform());
    if (CloudSaveManager::TryShowCloudSave()) {
        // Restoring the cloud save restarts the game. The tutorial only continues here if the player keeps their local game.
        CloudSaveManager::onClickUseLocalProgres.Add(*this, [this] { _keepsOwnGame = true; });
        CloudSaveManager::onClickRestore.Add(*this, [] { AnalyticsManager::TryLogEventIfUniqueFA("tutorial_progress_restored"); });
        co_await Until([&] { return _keepsOwnGame; });
    }
    CloudSaveManager::UnConnect();
    co_await Until([] { return !Scenes::Find("Preloader"); }); // no lesson starts behind the loading screen
    CameraStartCinematic_Obj->SetActive(false);
    Explain(TypeAnim::Controlls);
}

void Tutorial_StartLevel::OnDisabled() { CloudSaveManager::UnConnect(); }

void Tutorial_StartLevel::Prepare() {
    _levelController->onStartLevel.Add(*this, [this] { OnStartLevel(); });
    _levelController->onEndGame.Add(*this, [this] { OnEndGame(); });
    _player->SetTutorial();
    _player->SetUnDeath();
    _player->SetHP_TutboBars_Enabled(false);
    _hud->GetInChildren<HUD_MissionReminder>()->TutorialOff();
    _hud->Hud().Missions->Object().SetActive(false);
    _hud->Hud().InitTutorial();
    Screen().tutorialStartLevel_HUD_Stage->Init([this] { Restart(); }, [this] { Next(); });
    Screen().skipPanel->onPressYes = [this] { Skip(); };
    tutorialCameraAnimProjector->Screen = &Screen();
}

void Tutorial_StartLevel::Explain(TypeAnim step) {
    tutorialCameraAnimProjector->ShowAnimByType(step);
    if (step != TypeAnim::Disabled) return Screen().Controlls_State(step, [this, step] { Explain(TypeAnim(int(step) + 1)); });
    Screen().Controlls_State(step, {});
    _gates->SetActive(true);
    _levelController->InitHUD();
    auto& buttons = *_hud->Hud().CurrentControlls();
    buttons.DisableTextCountBomb();
    buttons.DisableFillTurbo();
    for (auto* event : {&buttons.onPressUseBomb, &buttons.onPressUseTurbo}) // not the turn buttons: steering by mouse keeps pressing them
        event->Add(*this, [this](bool press) { _isPressedControllsKey |= press; });
}

void Tutorial_StartLevel::OnStartLevel() {
    _player->RunDrive();
    ArrowToTarget::Instance()->EnableArrow();
    SceneObject* triggers = Templates::Make("level/lesson_triggers", &_player->GetTransform());
    if (!triggers) return;
    auto& buttons = *_hud->Hud().CurrentControlls();
    triggers->Get<TutorialPlayerTriggers>()->Init(
        [this, &buttons] { _isTriggeredBomb = _isTriggeredBomb || Teach(Pad::Bomb, HUD_Tutorial::Texts::TapToUseBomb, *buttons.btnControlBomb); },
        [this, &buttons] {
            _isTriggeredTurbo = _isTriggeredTurbo || Teach(Pad::Turbo, HUD_Tutorial::Texts::TapToUseTurbo, *buttons.btnControlTurbo);
        });
}

bool Tutorial_StartLevel::Teach(Pad pad, HUD_Tutorial::Texts words, Button& button) {
    if (_freeze.IsRunning() || !Fight::IsGamePlay() || !button.Object().IsActive()) return false;
    HideHints();
    if (pad == Pad::Turbo) _player->StopTurbo();
    if (pad == Pad::Bomb) _player->BombSystem()->canBomb = true; // even if the player has just dropped a bomb
    _hud->Hud().CurrentControlls()->SetInteractable(false);
    button.SetInteractable(true);
    _hud->Hud().KeepTouchButtons(true);
    Screen().buttonsPulseAnims->EnableButtonAnimByType(pad);
    Screen().ShowText(words);
    _freeze = Start(SmoothFreezingAndWaitPressKey());
    return true;
}

/// Slows time to a stop until the button is pressed. Presses during the slowdown count, too.
Routine Tutorial_StartLevel::SmoothFreezingAndWaitPressKey() {
    constexpr float Step = 0.025f;
    _isPressedControllsKey = false;
    GameFuncs::ChangeTimeScaleSmooth(0, Step);
    for (Camera& eye = *_levelController->CameraControllerSystem()->Cam(); !_isPressedControllsKey; co_await NextFrame())
        eye.effect = PostProcessing{.tone = {1, 1, 1, 0.5f * (1 - Time::Scale())}};
    HideHints();
}

void Tutorial_StartLevel::HideHints() {
    GameFuncs::ChangeTimeScale(1);
    _levelController->CameraControllerSystem()->Cam()->effect.reset();
    if (auto* buttons = _hud->Hud().CurrentControlls()) buttons->SetInteractable(true); // null before the level starts
    _hud->Hud().KeepTouchButtons(false);
    Screen().buttonsPulseAnims->DisableAllButtonsAnims();
    Screen().HideTexts();
    _isStuck = false;
}

/// Shows how to drive backward once the player has been standing still for a while.
void Tutorial_StartLevel::OnFrame() {
    if (!_player || _freeze.IsRunning()) return;
    constexpr float Slow = 1, Patience = 1.5f;
    _standing = Fight::IsGamePlay() && _player->Rigidbody()->Velocity().Length() < Slow ? _standing + Time::Delta() : 0;
    if (std::exchange(_isStuck, _standing > Patience) == (_standing > Patience)) return;
    if (!_isStuck) return HideHints();
    _hud->Hud().KeepTouchButtons(true);
    Screen().buttonsPulseAnims->EnableButtonAnimByType(Pad::Back);
    Screen().ShowText(HUD_Tutorial::Texts::BackUp);
}

void Tutorial_StartLevel::OnEndGame() {
    _freeze.Stop();
    HideHints();
    ArrowToTarget::Instance()->DisableArrow();
    SetLearned(false);
    LogStoryStep("02_level0_finish");
}

void Tutorial_StartLevel::Skip() {
    Progress::game().Tutorial_StartLevel_Compleate = true;
    SetLearned(true);
    Game::LoadScene(Game::Scenes::Map);
}
void Tutorial_StartLevel::Restart() {
    Log::Info("Tutorial => OnClickRestart_HUD_Stages");
    using Analytics = AnalyticsManager;
    Analytics::TryLogEventIfUnique(Analytics::EventCategoty::tutorial_flow_new, Analytics::EventAction::tutorial_flow_new, "tutorial_restart");
    Analytics::TryLogEventIfUniqueFA("tutorial_restart");
    Game::LoadScene(Game::Scenes::LevelTutorial);
}
void Tutorial_StartLevel::Next() {
    Log::Info("Tutorial => OnClickNext_HUD_Stages");
    Start(Invade());
}
Routine Tutorial_StartLevel::Invade() {
    co_await _levelController->PlayCinematic(ILevelCinematic::Moment::Invasion, "cinematic_invasion_skip");
    Game::LoadScene(Game::Scenes::Map);
}
