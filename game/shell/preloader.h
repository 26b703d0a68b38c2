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
    /// Returns the key of the tip that belongs to the level, or an empty string if it has none.
    std::string ShowLevel();
    /// If `tip` is empty, the picture's own tip or a random one is shown.
    void ChooseScreen(const std::string& tip);

    Ref<Text> LevelText, LocationText, TipText;
    Ref<Image> Ico, BackGround, CarImg;
    PreloaderConfig::SpecPreloader ConfItem;
    static inline std::string _tip;
};
