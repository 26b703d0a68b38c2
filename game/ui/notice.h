#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

/// Tells the player one thing that he has to know, over whatever he sees. Gone as soon as he has pressed OK.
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
