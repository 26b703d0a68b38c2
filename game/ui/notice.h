#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

/// Shows the player an important message above everything else, until they press OK.
class Notice : public Component {
public:
    static Ref<Notice> Show(const std::string& title, const std::string& text);

    FIELDS_OF(Component, _title, _say, _ok)

protected:
    void OnCreated() override;

private:
    Ref<Text> _title, _say;
    Ref<Button> _ok;
};
