#include "game/garage/library/showroom.h"

#include "engine/scene/time.h"
#include "game/garage/display_models.h"

COMPONENT(Garage_Library)

void Garage_Library::Show(const LibraryEntry& entry) {
    _entry = entry;
    if (entry) DisplayModels::Prepare(entry.Art());
}

void Garage_Library::AnimAction_ChangeToNext() {
    _shown = _entry;
    carsPlaceHolder->DestroyChildren();
    itemsPlaceHolder->DestroyChildren();
    if (!_entry) return;
    const bool isEnemy = _entry.IsEnemy();
    SceneObject* art = DisplayModels::Make(_entry.Art(), isEnemy ? *carsPlaceHolder : *itemsPlaceHolder);
    if (art && !isEnemy) DisplayModels::MoveToCenter(*art);
}

void Garage_Library::OnFrame() {
    auto& stand = *Get<Animator>();
    if (_shown != _entry && stand.CurrentState().empty()) stand.SetTrigger("trigger_Change"); // a change that has already started is finished first
    _table->SetLocalRotation(_table->LocalRotation() * Quat::Euler(0, Turn * Time::Delta(), 0));
}
