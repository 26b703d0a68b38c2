#pragma once

namespace ConverterValue {
/// Maps a value from range 1 to range 2: linearly, without clamping.
template<class T> T ConvertValFromRange2Range(T range1Val, T min1, T max1, T min2, T max2) {
    return (range1Val - min1) * (max2 - min2) / (max1 - min1) + min2;
}
}
