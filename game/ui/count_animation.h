#pragma once

/// Counts from one number to another within a second, with a ticking sound. Several animations at once sound like one.
///
///     CountAnimation animation(0, won);
///     for (int shown; animation.Next(shown); co_await NextFrame()) text->SetText(std::to_string(shown));
class CountAnimation {
public:
    CountAnimation(int from, int to);
    CountAnimation(const CountAnimation&) = delete;
    ~CountAnimation();

    /// Sets `number` to the number to show in this frame. Returns false once the last one has been shown.
    bool Next(int& number);

private:
    const int _from, _to;
    float _progress = 0; // 0 to 1
    bool _playsSound, _isOver = false;
};
