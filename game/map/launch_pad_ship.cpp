#include "game/map/launch_pad_ship.h"

#include "engine/render/model.h"
#include "engine/scene/scenes.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"

COMPONENT(LaunchPad_Car)
COMPONENT(LaunchPad_Platform)
COMPONENT(LaunchPad_UI_Display)

namespace {
bool IsFound(int id) {
    const auto part = Progress::game().GetRocketPart(id);
    return part && part->IsFound;
}
bool IsInstalled(int id) {
    const auto part = Progress::game().GetRocketPart(id);
    return part && part->IsInstalled;
}
}

void LaunchPad_Car::OnCreated() {
    int id = Progress::game().CurrentCarId;
    if (_isBeforeGator && id == int(Cars::GATOR)) id = int(Cars::BEETLEE);
    const auto* car = CarsData::Instance().GetCarData(id);
    SceneObject* art = car ? Templates::Make(car->pathOnlyArt, &GetTransform()) : nullptr;
    if (auto* model = art ? art->GetInChildren<Model>() : nullptr) model->SetDetail(ModelDetail::Fine);
}

void LaunchPad_Platform::Init() {
    int waiting = 0;
    for (const Part& part : RocketParts) {
        if (IsInstalled(part.ID)) part.PartAniamtor->Play("passive"); // the flag is_ON would play the installation
        else if (IsFound(part.ID)) waiting = part.ID;
    }
    Deliver(waiting);
}

void LaunchPad_Platform::SetAnimationPart(int id) {
    for (const Part& part : RocketParts)
        if (part.ID == id) part.PartAniamtor->SetBool(AnimatorParams::IsOn, true);
}

void LaunchPad_Platform::Deliver(int id) {
    const bool isThere = IsFound(id) && !IsInstalled(id);
    DeliveryAnimator->SetBool(AnimatorParams::IsOn, isThere);
    if (!isThere) return; // the last part stays visible while the cart leaves
    for (const Part& part : RocketParts) part.Part_Obj->SetActive(part.ID == id);
}

void LaunchPad_UI_Display::OnCreated() {
    for (const Section& section : Sections) section.ButtonSection->onClick.Add(*this, [this, id = section.ID] { PressSection(id); });
    InstallBut->onClick.Add(*this, [this] { onInstall(_lastActiveSection); });
    FindBut->onClick.Add(*this, [this] { onFind(_lastActiveSection); });
}

void LaunchPad_UI_Display::Init() {
    int chosen = 0;
    for (const Section& section : Sections)
        if (!chosen && IsFound(section.ID) && !IsInstalled(section.ID)) chosen = section.ID;
    for (const Section& section : Sections)
        if (!chosen && !IsFound(section.ID)) chosen = section.ID;
    if (chosen) PressSection(chosen);
    ReInit();
}

void LaunchPad_UI_Display::PressSection(int id) {
    if (std::exchange(_lastActiveSection, id) == id) return;
    ReInit();
    onPressSection(id);
}

void LaunchPad_UI_Display::ReInit() {
    for (const Section& section : Sections) {
        section.ButtonAnimator->SetBool("is_READY", IsFound(section.ID));
        section.ButtonAnimator->SetBool("is_OK", IsInstalled(section.ID));
        section.ButtonAnimator->SetBool("is_ACTIVE", section.ID == _lastActiveSection);
    }
    InfoAnimator->SetBool("is_READY", IsFound(_lastActiveSection));
    InfoAnimator->SetBool("is_INSTALLED", IsInstalled(_lastActiveSection));
    InfoAnimator->SetBool("is_COMPLETED", Progress::game().IsRocketRestored());
}
