#pragma once

#include "engine/ui/controls.h"
#include "game/ui/panel.h"

/// Volumes, each with a switch.
class Map_UI_Settings_SoundMusic : public Component {
public:
    void Init();
    FIELDS_OF(Component, Music_But, Sound_But, Music_Slider, Sound_Slider)

protected:
    void OnEnabled() override;

private:
    Ref<Toggle> Music_But, Sound_But;
    Ref<Slider> Music_Slider, Sound_Slider;
};

/// Which buttons steer the car, by pictures.
class Map_UI_Settings_Controlls : public Component {
public:
    void Init();
    void Left() { Move(-1); }
    void Right() { Move(1); }
    FIELDS_OF(Component, Name, Panels)
    METHODS_OF(Component, Left, Right)

private:
    void Move(int step);
    Ref<Text> Name;
    std::vector<Ref<SceneObject>> Panels;
};

/// How fine the picture is, with shadows and outlines.
class Map_UI_Settings_Quality : public Component {
public:
    void Init();
    void Choose(int level);
    FIELDS_OF(Component, Levels, Shadow_But, Outline_But)
    METHODS_OF(Component, Choose)

protected:
    void OnEnabled() override;

private:
    std::vector<Ref<Box>> Levels;
    Ref<Toggle> Shadow_But, Outline_But;
};
