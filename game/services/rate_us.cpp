#include "game/services/rate_us.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/services/build_settings.h"

COMPONENT(RateUsPanel)

void RateUsPanel::OnClickRateUs() {
    Progress::game().isClickedRateUs = true;
    Hide();
    Device::OpenPage(BuildSettings::Get().storePage);
    Device::ShowMessage(Localizator::ByKey("RATE IN BROWSER")); // replaces the page's address
}

WrapperForNewAndroidRateUs& WrapperForNewAndroidRateUs::instance() {
    static WrapperForNewAndroidRateUs wrapper;
    return wrapper;
}

void WrapperForNewAndroidRateUs::Show() {
    Log::Info("start show rate us");
    Device::RequestReview([](const std::string& error) {
        Log::Info("rate us check 1");
        if (!error.empty()) return Log::Info("rate us Error1 ==> {}", error);
        Log::Info("rate us check 2");
        Device::LaunchReview([](const std::string& failure) {
            if (!failure.empty()) Log::Info("rate us Error2 ==> {}", failure);
        });
    });
}
