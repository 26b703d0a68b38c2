#include "game/services/follow_us.h"

#include "engine/device/device.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/markers.h"
#include "game/contracts/top_bar.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/transaction.h"
#include "game/services/build_settings.h"
#include "game/shell/game_funcs.h"

COMPONENT(UI_FollowUs)

void UI_FollowUs::OnCreated() {
    Init();
    ReInitBtnState();
}

void UI_FollowUs::Init() {
    const auto bind = [this](ItemButton& button, void (UI_FollowUs::*press)()) {
        const auto call = [this, press] { (this->*press)(); };
        button.Init(call, call);
    };
    bind(*itmBtn_YouTube, &UI_FollowUs::OnSubsribe_YouTube);
    bind(*itmBtn_FaceBook, &UI_FollowUs::OnSubsribe_FaceBook);
    bind(*itmBtn_Instagram, &UI_FollowUs::OnSubsribe_Instagram);
    const auto& constants = GameConstants::Instance();
    txtReward_ForSubscribeYouTube->SetText(std::to_string(constants.reward_ForSubscribeYouTube));
    txtReward_ForSubscribeFaceBook->SetText(std::to_string(constants.reward_ForSubscribeFaceBook));
    txtReward_ForSubscribeInstagram->SetText(std::to_string(constants.reward_ForSubscribeInstagram));
}

void UI_FollowUs::ReInitBtnState() {
    const auto& game = Progress::game();
    itmBtn_YouTube->SetState(!game.isSubscribed_YouTube);
    itmBtn_FaceBook->SetState(!game.isSubscribed_FaceBook);
    itmBtn_Instagram->SetState(!game.isSubscribed_Instagram);
}

void UI_FollowUs::OnSubsribe_YouTube() {
    Subscribe(BuildSettings::Get().youTubePage, Progress::game().isSubscribed_YouTube, GameConstants::Instance().reward_ForSubscribeYouTube);
}
void UI_FollowUs::OnSubsribe_FaceBook() {
    Subscribe(BuildSettings::Get().faceBookPage, Progress::game().isSubscribed_FaceBook, GameConstants::Instance().reward_ForSubscribeFaceBook);
}
void UI_FollowUs::OnSubsribe_Instagram() {
    Subscribe(BuildSettings::Get().instagramPage, Progress::game().isSubscribed_Instagram, GameConstants::Instance().reward_ForSubscribeInstagram);
}

void UI_FollowUs::Subscribe(const std::string& page, bool& isSubscribed, int reward) {
    Device::OpenPage(page);
    if (isSubscribed) return;
    const Transaction transaction;
    Progress::game().Currency += reward;
    isSubscribed = true;
    GameFuncs::Instance().DoActionAfterTime(_timeToReInitBtns, [panel = Ref<UI_FollowUs>(this)] {
        if (panel) panel->ReInitBtnState();
    });
    if (const auto bar = TopBar()) bar->ReInitResources(false);
    if (const auto markers = MapMarkerSystem()) markers->ReInit();
}
