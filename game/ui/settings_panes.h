#pragma once

#include "engine/ui/controls.h"
#include "game/ui/panel.h"

/// Below what a carousel shows: a dot for each entry, the one that is shown opaque.
void ShowDots(SceneObject& row, int count, int shown);

/// Volumes, each with a switch.
class Map_UI_Settings_SoundMusic : public Component {
public:
    void Init();
    FIELDS_OF(Component, Music_But, Sound_But, Music_Slider, Sound_Slider)

protected:
    void OnCreated() override;

private:
    Ref<Toggle> Music_But, Sound_But;
    Ref<Slider> Music_Slider, Sound_Slider;
};

/// Tells the statistics when the player has chosen other controls than these.
void ReportControls(int before);

/// Which buttons steer the car, by pictures.
class Map_UI_Settings_Controlls : public Component {
public:
    void Init();
    void Left() { Move(-1); }
    void Right() { Move(1); }
    FIELDS_OF(Component, Name, Panels, Dots)
    METHODS_OF(Component, Left, Right)

private:
    void Move(int step);
    Ref<Text> Name;
    std::vector<Ref<SceneObject>> Panels;
    Ref<SceneObject> Dots;
};

/// How fine the picture is, with shadows and outlines.
class Map_UI_Settings_Quality : public Component {
public:
    void Init();
    void Choose(int level);
    FIELDS_OF(Component, Levels, Shadow_But, Outline_But)
    METHODS_OF(Component, Choose)

protected:
    void OnCreated() override;

private:
    std::vector<Ref<Box>> Levels;
    Ref<Toggle> Shadow_But, Outline_But;
};
