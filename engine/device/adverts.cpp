#include "engine/device/adverts.h"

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

#include <chrono>
#include <cmath>
#include <random>

namespace {
using Clock = std::chrono::steady_clock;

/// A full-screen ad with a countdown and a close button. There are several, shown in turn, starting with a random one.
class Film : public Component {
public:
    /// Pauses the game until the ad ends, then calls `over`.
    static void Show(std::function<void(AdvertOutcome)> over) {
        Time::SetHalted(true);
        World::Get().NotifyPause(true);
        Sound::Suspend(true);
        SceneObject* canvas = Renderer::IsRunning() ? Templates::Make("device/film") : nullptr;
        if (!canvas) { // nothing is drawn, so no one is watching
            CallLater([over = std::move(over)] { End(TheStandIns().advertOutcome, over); });
            return;
        }
        Scenes::MakePersistent(*canvas);
        static unsigned next = std::random_device()(); // not the game's random number generator, which ads must not affect
        const Transform& spots = canvas->Find("Spots")->GetTransform();
        spots.Child(int(next++ % unsigned(spots.ChildCount()))).Object().SetActive(true);
        canvas->Add<Film>()._over = std::move(over);
    }

    FIELDS_OF(Component)

protected:
    void OnEnabled() override {
        Object().Find("Close")->Get<Button>()->onClick.Add(*this, [this] { Close(); });
    }
    void OnFrame() override {
        const float left = SecondsLeft();
        Object().Find("Seconds")->Get<Text>()->SetText(left > 0 ? ToText(int64_t(std::ceil(left))) : "");
        if (left <= 0)
            Object().Find("Close")->Get<Box>()->style = "take"; // the reward is safe: gives the button a main style, so that Return presses it
    }

private:
    float SecondsLeft() const { return TheStandIns().advertSeconds - std::chrono::duration<float>(Clock::now() - _start).count(); }
    void Close() {
        const auto over = std::move(_over);
        const AdvertOutcome outcome = SecondsLeft() > 0 ? AdvertOutcome::Skipped : AdvertOutcome::Watched;
        Object().Destroy();
        End(outcome, over);
    }
    static void End(AdvertOutcome outcome, const std::function<void(AdvertOutcome)>& over) {
        Time::SetHalted(false);
        World::Get().NotifyPause(false);
        Sound::Suspend(false);
        over(outcome);
    }

    Clock::time_point _start = Clock::now();
    std::function<void(AdvertOutcome)> _over;
};
COMPONENT(Film)
}

namespace Adverts {
Event<> onOpened, onStarted, onEnded, onRewarded, onClosed, onShowFailed, onInterstitialClosed;

namespace {
bool isStarted = false, mayBePersonal = false;
int loadedIn = -1; // `StandIns::starts` when an interstitial was loaded; -1: none. A simulated reboot changes `starts`, which discards the ad
}

void Start(const std::string&, bool personal) {
    isStarted = true;
    SetPersonal(personal);
}
void SetPersonal(bool mayBe) { mayBePersonal = mayBe; }
bool MayBePersonal() { return mayBePersonal; }
void LoadInterstitial() {
    CallLater([] { loadedIn = isStarted ? TheStandIns().starts : -1; }, 1);
}
bool IsInterstitialReady() { return loadedIn == TheStandIns().starts && TheStandIns().hasAdverts; }

void ShowInterstitial() {
    if (!IsInterstitialReady()) return;
    loadedIn = -1;
    Film::Show([](AdvertOutcome) {
        LoadInterstitial();
        onInterstitialClosed();
    });
}

bool IsRewardedReady() { return isStarted && TheStandIns().hasAdverts; }

void ShowRewarded(const std::string&) {
    if (!IsRewardedReady() || TheStandIns().advertOutcome == AdvertOutcome::ShowFailed) {
        CallLater([] { onShowFailed(); });
        return;
    }
    onOpened();
    onStarted();
    Film::Show([](AdvertOutcome outcome) {
        if (outcome == AdvertOutcome::Watched) {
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
bool IsReady() { return isLoaded && TheStandIns().hasCrossPromotion; }
int ShowRate() { return TheStandIns().crossPromotionRate; }

void Show(bool isRewarded) {
    if (!IsReady()) return;
    isLoaded = false;
    Film::Show([isRewarded](AdvertOutcome outcome) {
        if (isRewarded && outcome == AdvertOutcome::Watched) onRewarded();
        onClosed();
    });
}
}
