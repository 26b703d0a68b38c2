#pragma once

#include "game/garage/library/list.h"
#include "game/garage/library/showroom.h"

/// The library: the list of what is known, and what is chosen there on its stand.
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
