#pragma once

#include "engine/ui/controls.h"
#include "game/ui/panel.h"

/// Shows the position in a carousel: a dot for each entry, opaque for the current one.
void ShowDots(SceneObject& row, int count, int shown);

/// Volume sliders and switches for sound and music.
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

/// Reports to analytics if the player has chosen controls other than `before`.
void ReportControls(int before);

/// Lets the player pick the touch controls from pictures.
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

/// Settings for picture quality, shadows and outlines.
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
