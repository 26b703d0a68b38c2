#pragma once

#include "game/garage/garage_ui.h"
#include "game/shell/scene_observer.h"

/// Keeps the panels of the garage out of each other's way.
class Garage_Observer : public BaseSceneObserver {
public:
    explicit Garage_Observer(Garage_UI& ui) : BaseSceneObserver(ui), _ui(ui) {}
    void Init() override;
    /// The room itself is what one sees again. Runs several times in one press.
    void OnShowGarage();

protected:
    void OnStateCredits() override;
    void OnShowUnboxing() override;

private:
    void HideScreens();

    Garage_UI& _ui;
};
