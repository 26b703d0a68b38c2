#pragma once

#include "game/contracts/game_states.h"
#include "game/ui/custom_button.h"

#include <string>

/// Links to the game's pages on other sites. The first visit to each earns rubies.
class UI_FollowUs : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::FollowUs; }

    void OnSubsribe_YouTube();
    void OnSubsribe_FaceBook();
    void OnSubsribe_Instagram();

    FIELDS_OF(ScreenPanel, itmBtn_YouTube, itmBtn_FaceBook, itmBtn_Instagram, txtReward_ForSubscribeYouTube, txtReward_ForSubscribeFaceBook,
              txtReward_ForSubscribeInstagram, _timeToReInitBtns)

protected:
    void OnCreated() override;

private:
    void Init();
    void ReInitBtnState();
    void Subscribe(const std::string& page, bool& isSubscribed, int reward);

    Ref<ItemButton> itmBtn_YouTube, itmBtn_FaceBook, itmBtn_Instagram;
    Ref<Text> txtReward_ForSubscribeYouTube, txtReward_ForSubscribeFaceBook, txtReward_ForSubscribeInstagram;
    float _timeToReInitBtns = 1.5f; // seconds
};
