#pragma once

#include "engine/ui/visuals.h"
#include "game/data/config/preloader.h"
#include "game/shell/game.h"

class Text;

/// The loading screen: shows the destination and a tip.
class Preloader : public Component {
public:
    void Init(Game::Scenes scene);

    FIELDS_OF(Component, LevelText, LocationText, TipText, Ico, BackGround, CarImg)

protected:
    void OnFirstFrame() override { Init(Game::loadingScene); }

private:
    void ShowLevel();
    void ChooseScreen();

    Ref<Text> LevelText, LocationText, TipText;
    Ref<Image> Ico, BackGround, CarImg;
    PreloaderConfig::SpecPreloader ConfItem;
};
