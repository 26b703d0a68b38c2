#pragma once

#include "game/ui/panel.h"

/// Announces a place that has just opened. Appears only once for each place.
class Pane_NewContent : public AnimPanel {
public:
    CLASS_ENUM(NewContent, Library, Cinema, Arena, Launchpad)

    /// Creates the pane as a child of `parent`. Null if its template is missing.
    static Pane_NewContent* Load(Transform& parent);
    void Show(NewContent kind);

    FIELDS_OF(AnimPanel, Title, Say, Picture, btnClose, btnOk, Close, Ok)

private:
    using AnimPanel::Show;

    Ref<Text> Title, Say, Close, Ok;
    Ref<Image> Picture;
    Ref<Button> btnClose, btnOk;
};
