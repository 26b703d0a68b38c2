#include "game/foundation/try_your_luck.h"

#include "engine/core/log.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace TryYourLuck {
bool TrueOrNotTrue(float chance) { return Random::Range(std::numeric_limits<float>::denorm_min(), 100.0f) <= std::clamp(chance, 0.0f, 100.0f); }

std::vector<float> GenerateChances(const std::vector<float>& listOfItems) {
    std::vector<float> shares = listOfItems;
    if (shares.empty()) return shares;
    const float sum = std::accumulate(shares.begin(), shares.end(), 0.0f);
    if (sum == 0) return std::vector<float>(shares.size(), 0.0f);
    float reached = 0;
    size_t last = 0;
    for (size_t i = 0; i < shares.size(); ++i) {
        if (shares[i] != 0) last = i;
        shares[i] = reached += shares[i] / sum;
    }
    std::fill(shares.begin() + std::ptrdiff_t(last), shares.end(), 1.0f); // rounding could leave the last probability below 1
    return shares;
}

int GetRandomIndex(const std::vector<float>& listOfItems) {
    const float drawn = Range01();
    int last = -1; // last index with a chance above 0: the result if rounding puts `drawn` above all probabilities
    float reached = 0;
    for (size_t i = 0; i < listOfItems.size(); ++i) {
        if (listOfItems[i] > drawn) return int(i);
        if (listOfItems[i] > reached) last = int(i);
        reached = std::max(reached, listOfItems[i]);
    }
    if (last < 0) Log::Error("You are unlucky :(");
    return last;
}

int GetRandomItem(const std::vector<float>& listOfChances) { return GetRandomIndex(GenerateChances(listOfChances)); }
}
