#pragma once

#include "game/shell/splash.h"
#include "game/ui/panel.h"

/// Asks whether adverts may follow the player. Start-up shows it until it was answered, the settings whenever they like.
class Map_UI_ConcentForm : public AnimPanel, public IConcentForm {
public:
    /// The callback runs when the form hides. Dropped when the form is open already.
    void Show(std::function<void()> onPress) override;
    void Hide() override;

    FIELDS_OF(AnimPanel, Yes_But, No_But)

protected:
    void OnEnabled() override;

private:
    void Answer(bool yes);

    Ref<Button> Yes_But, No_But;
    std::function<void()> _onPress;
};
