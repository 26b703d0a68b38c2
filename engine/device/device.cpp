#include "engine/device/device.h"

#include "engine/core/log.h"
#include "engine/device/servers.h"
#include "engine/scene/routine.h"
#include "engine/scene/scenes.h"
#include "engine/ui/text_widget.h"

#include <SDL.h>

#include <utility>

StandIns& StandIns::Get() {
    static StandIns standIns;
    return standIns;
}

void RestartStandIns() {
    const int starts = StandIns::Get().starts;
    StandIns::Get() = {};
    StandIns::Get().starts = starts + 1;
    Device::TakeOpenedPages();
}

namespace {
Routine CallAfter(std::function<void()> callback, float seconds) {
    co_await RealSeconds(seconds);
    callback();
}

Routine ShowFor(Ref<SceneObject> line, float seconds) {
    co_await RealSeconds(seconds);
    if (line) line->Destroy();
}

bool HasWindow() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

std::vector<std::string> opened;
std::string clipboard; // used while there is no window
Ref<SceneObject> message;

void AnswerReview(std::function<void(const std::string&)> done) {
    CallLater([done = std::move(done)] { done(StandIns::Get().canReview ? "" : "the store doesn't answer"); });
}
}

void CallLater(std::function<void()> callback, float seconds) { Routines::Start(nullptr, CallAfter(std::move(callback), seconds)); }

namespace Device {
const std::string& Version() {
    static const std::string version = "1.0";
    return version;
}

Reachability GetReachability() { return StandIns::Get().reachability; }

void OpenPage(const std::string& address) {
    const bool isOwn = address.starts_with('/');
    if (!isOwn && !address.starts_with("https://") && !address.starts_with("http://")) {
        Log::Error("\"{}\" is no page that may be opened", address);
        return;
    }
    if (opened.size() < 100) opened.push_back(address);
    if (!HasWindow()) return;
    const std::string whole = isOwn ? Servers::Site() + address : address;
    if (SDL_OpenURL(whole.c_str()) != 0) Log::Warning("{} can't be opened: {}", whole, SDL_GetError());
    ShowMessage(whole); // the browser may be missing, or hidden behind the full-screen game
}
std::vector<std::string> TakeOpenedPages() { return std::exchange(opened, {}); }

void SetClipboard(const std::string& text) {
    clipboard = text;
    if (HasWindow()) SDL_SetClipboardText(text.c_str());
}
std::string Clipboard() {
    if (!HasWindow()) return clipboard;
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void ShowMessage(const std::string& text) {
    if (message) message->Destroy(); // only the newest message is shown
    SceneObject* canvas = Templates::Make("device/message");
    if (!canvas) return;
    Scenes::MakePersistent(*canvas);
    canvas->GetInChildren<Text>()->SetText(text);
    message = canvas;
    Routines::Start(nullptr, ShowFor(canvas, 3.5f));
}

void HideMessage(const std::string& text) {
    if (message && message->GetInChildren<Text>()->GetText() == text) message->Destroy();
}

void RequestReview(std::function<void(const std::string&)> done) { AnswerReview(std::move(done)); }
void LaunchReview(std::function<void(const std::string&)> done) { AnswerReview(std::move(done)); }
}
