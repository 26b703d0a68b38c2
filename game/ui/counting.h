#pragma once

/// Counts from one number to another within a second, with a ticking sound. Several together sound like one.
///
///     Counting counting(0, won);
///     for (int shown; counting.Next(shown); co_await NextFrame()) text->SetText(std::to_string(shown));
class Counting {
public:
    Counting(int from, int to);
    Counting(const Counting&) = delete;
    ~Counting();

    /// Returns the number to show in this frame. False once the last one has been shown.
    bool Next(int& number);

private:
    const int _from, _to;
    float _progress = 0; // 0 to 1
    bool _isHeard, _isOver = false;
};
