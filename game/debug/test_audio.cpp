#include "game/debug/test_audio.h"

#include "engine/core/random.h"
#include "engine/ui/text_widget.h"
#include "game/debug/audio_manager.h"

#include <iterator>

COMPONENT(AudioManagerExample)

namespace {
AudioManager& Audio() { return AudioManager::instance(); }
std::string Draw() {
    const auto& names = Audio().fileNames();
    return names.empty() ? "" : std::next(names.begin(), Random::Range(0, int(names.size())))->first;
}
}

void AudioManagerExample::OnFirstFrame() {
    Audio().SetMusicVolume(1);
    Audio().SetSoundVolume(1);
    _none->SetActive(Audio().fileNames().empty());
}

void AudioManagerExample::PlayOrStop() {
    if (id.empty()) {
        id = Audio().Play(Draw(), 1, false, false).value_or("");
    } else {
        Audio().Stop(id);
        id.clear();
    }
}
void AudioManagerExample::PlayAsync() { Audio().Play(Draw(), 1, false, true); }
void AudioManagerExample::PlayMusic() { Audio().PlayBackgroundMusic(Draw()); }
void AudioManagerExample::StopMusic() { Audio().StopBackgroundMusic(); }
void AudioManagerExample::PauseMusic() { Audio().IsBackgroundPaused() ? Audio().ResumeBackgroundMusic() : Audio().PauseBackgroundMusic(); }
void AudioManagerExample::StopAll() {
    Audio().StopAll();
    id.clear();
}
void AudioManagerExample::PauseAll() { Audio().IsPaused() ? Audio().Resume() : Audio().Pause(); }

void AudioManagerExample::OnFrame() {
    const auto name = [](const Ref<Button>& button, const std::string& text) { button->GetInChildren<Text>()->SetText(text); };
    name(_sound, id.empty() ? "Play random sound" : "Stop " + id);
    name(_pauseMusic, Audio().IsBackgroundPaused() ? "ResumeBackground" : "PauseBackgoundMusic");
    name(_pauseAll, Audio().IsPaused() ? "Resume all sounds" : "Pause all sounds");
}
