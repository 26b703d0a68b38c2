#include "game/foundation/frames_coroutine_handler.h"

#include <stdexcept>

void FramesCoroutineHandler::Run() {
    if (_curState == State::Stoped) throw std::logic_error("Can not run corountine, because coroutine has been stopped");
    _curState = State::Running;
}

void FramesCoroutineHandler::Pause() {
    if (_curState != State::Stoped) _curState = State::Paused;
}

void FramesCoroutineHandler::Stop() {
    _curState = State::Stoped;
    _framesToAction.Reset();
    if (!_isStepping) _cor.reset(); // else freed when its step returns
}

bool FramesCoroutineHandler::NextFrame() {
    if (!IsRunning()) return false;
    if (_curState == State::RunningWaitFrames) {
        _framesToAction.NextFrame();
        if (_curState == State::RunningWaitFrames) return true;
    }
    int frames = 0;
    _isStepping = true;
    bool goesOn = false;
    try {
        goesOn = _cor && _cor->Advance(frames);
    } catch (...) {
        _isStepping = false;
        if (_curState != State::Stoped) _curState = State::End;
        throw;
    }
    _isStepping = false;
    if (_curState == State::Stoped) {
        _cor.reset();
        return false;
    }
    if (!goesOn) {
        _curState = State::End;
        return false;
    }
    if (_curState != State::Running) return true; // the routine paused itself
    _curState = State::RunningWaitFrames;
    _framesToAction.Reset();
    _framesToAction.SetMaxFrames(frames);
    return true;
}
