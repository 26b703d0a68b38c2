#pragma once

#include "engine/ui/controls.h"

/// Developer screen that opens every level and scene with one press.
class Lobby_Controller : public Component {
public:
    /// Starts a level by its name, such as "1_5".
    void LevelPress(const std::string& scene);
    void ScenePress(const std::string& scene);
    void GUI(int num);
    void Panel(int num);
    void SetTurbo(int num);
    void SetCar(int num);
    void SetCamEffect(int num);

    FIELDS_OF(Component, Panels, Version, _levelButton)
    METHODS_OF(Component, LevelPress, ScenePress, GUI, Panel, SetTurbo, SetCar, SetCamEffect)

protected:
    void OnFirstFrame() override;

private:
    std::vector<Ref<SceneObject>> Panels;
    Ref<Text> Version;
    Ref<SceneObject> _levelButton;
};

/// A button that starts a level.
class Level_Item : public Component {
public:
    void PressButton();
    void LoadSceneByName(const std::string& name);
    int Pack = 0, Level = 0;
    FIELDS_OF(Component, Pack, Level, LevelText)
    METHODS_OF(Component, PressButton, LoadSceneByName)

protected:
    void OnFirstFrame() override;

private:
    Ref<Text> LevelText;
};
