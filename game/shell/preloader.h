#pragma once

#include "engine/ui/visuals.h"
#include "game/data/config/preloader.h"
#include "game/shell/game.h"

class Text;

/// The loading screen: shows the destination and a tip.
class Preloader : public Component {
public:
    void Init(Game::Scenes scene);
    /// Returns the tip of the last loading screen with its icon, or an empty string if it had none.
    static std::string Tip() { return _tip.empty() ? "" : "<icon=lightbulb-o> " + _tip; }

    FIELDS_OF(Component, LevelText, LocationText, TipText, Ico, BackGround, CarImg)

protected:
    void OnFirstFrame() override { Init(Game::loadingScene); }

private:
    void ShowLevel();
    void ChooseScreen();

    Ref<Text> LevelText, LocationText, TipText;
    Ref<Image> Ico, BackGround, CarImg;
    PreloaderConfig::SpecPreloader ConfItem;
    static inline std::string _tip;
};
