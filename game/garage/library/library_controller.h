#pragma once

#include "game/garage/library/list.h"
#include "game/garage/library/showroom.h"

/// The library screen. Shows a model of the entry that is selected in the list.
class UI_Library_Cotroller : public Component {
public:
    FIELDS_OF(Component, _library, _showroom)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    Ref<Garage_UI_Library> _library;
    Ref<Garage_Library> _showroom;
};
