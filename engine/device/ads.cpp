#include "engine/device/ads.h"

#include "engine/core/log.h"
#include "engine/device/stand_ins.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"

#include <cmath>
#include <random>

namespace {
/// A full-screen ad with a countdown and a close button. There are several, shown in turn, starting with a random one.
/// A rewarded ad can only be closed once it has paid, since many players press any close button at once.
class Film : public Component {
public:
    /// Pauses the game until the ad ends, then calls `over`.
    static void Show(bool isRewarded, std::function<void(AdOutcome)> over) {
        Time::SetHalted(true);
        World::Get().NotifyPause(true);
        Sound::Suspend(true);
        SceneObject* canvas = Renderer::IsRunning() ? Templates::Make("device/film") : nullptr;
        if (!canvas) { // nothing is drawn, so no one is watching
            CallLater([over = std::move(over)] { End(StandIns::Get().adOutcome, over); });
            return;
        }
        Scenes::MakePersistent(*canvas);
        static unsigned next = std::random_device()(); // not the game's random number generator, which ads must not affect
        const Transform& spots = canvas->Find("Spots")->GetTransform();
        spots.Child(int(next++ % unsigned(spots.ChildCount()))).Object().SetActive(true);
        canvas->Find("Close")->SetActive(!isRewarded);
        canvas->Add<Film>()._over = std::move(over);
    }

    FIELDS_OF(Component)

protected:
    void OnEnabled() override {
        Object().Find("Close")->Get<Button>()->onClick.Add(*this, [this] { Close(); });
    }
    void OnFrame() override {
        Object().Find("Seconds")->Get<Text>()->SetText(_left > 0 ? ToText(int64_t(std::ceil(_left))) : "");
        _left -= 1.0f / 60; // all clocks stand still
        if (_left > 0) return;
        Object().Find("Close")->SetActive(true);
        Object().Find("Close")->Get<Box>()->style = "take"; // style of a main button, which the Return key presses
    }

private:
    void Close() {
        const auto over = std::move(_over);
        Object().Destroy();
        End(AdOutcome::Watched, over);
    }
    static void End(AdOutcome outcome, const std::function<void(AdOutcome)>& over) {
        Time::SetHalted(false);
        World::Get().NotifyPause(false);
        Sound::Suspend(false);
        over(outcome);
    }

    float _left = StandIns::Get().adSeconds;
    std::function<void(AdOutcome)> _over;
};
COMPONENT(Film)
}

namespace Ads {
Event<> onOpened, onStarted, onEnded, onRewarded, onClosed, onShowFailed, onInterstitialClosed;

namespace {
bool isStarted = false, mayBePersonal = false;
int loadedIn = -1; // `StandIns::starts` at the time the ad was loaded, so that a simulated reboot discards the ad; -1: no ad
}

void Start(const std::string&, bool personal) {
    isStarted = true;
    SetPersonal(personal);
}
void SetPersonal(bool mayBe) { mayBePersonal = mayBe; }
bool MayBePersonal() { return mayBePersonal; }
void LoadInterstitial() {
    CallLater([] { loadedIn = isStarted ? StandIns::Get().starts : -1; }, 1);
}
bool IsInterstitialReady() { return loadedIn == StandIns::Get().starts && StandIns::Get().hasAds; }

void ShowInterstitial() {
    if (!IsInterstitialReady()) return;
    loadedIn = -1;
    Film::Show(false, [](AdOutcome) {
        LoadInterstitial();
        onInterstitialClosed();
    });
}

bool IsRewardedReady() { return isStarted && StandIns::Get().hasAds; }

void ShowRewarded(const std::string&) {
    if (!IsRewardedReady() || StandIns::Get().adOutcome == AdOutcome::ShowFailed) {
        CallLater([] { onShowFailed(); });
        return;
    }
    onOpened();
    onStarted();
    Film::Show(true, [](AdOutcome outcome) {
        if (outcome == AdOutcome::Watched) {
            onEnded();
            onRewarded();
        }
        onClosed();
    });
}
}

namespace CrossPromotion {
Event<> onRewarded, onClosed;

namespace {
bool isLoaded = false;
}

void Start(const std::string&, const std::string&) { Load(); }
void Load() { isLoaded = true; }
bool IsReady() { return isLoaded && StandIns::Get().hasCrossPromotion; }
int ShowRate() { return StandIns::Get().crossPromotionRate; }

void Show(bool isRewarded) {
    if (!IsReady()) return;
    isLoaded = false;
    Film::Show(isRewarded, [isRewarded](AdOutcome outcome) {
        if (isRewarded && outcome == AdOutcome::Watched) onRewarded();
        onClosed();
    });
}
}
