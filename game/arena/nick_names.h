#pragma once

#include "game/contracts/outside.h"

/// Makes up names for those who are not there: numbered ones, such with a year of birth, and others from the lists in assets/Json.
namespace NickNamesController {
using NickNamesGenerationSettings = Outside::Names;
using GenerationSettings = Contracts::NickNamesGenerationSettings::GenerationSettings;

ENUM(ListType, NickNames1, NickNames2, NickNames3, NickNames4, NickNames5, Countries)
/// Empty when there is no such list.
std::vector<std::string> LoadList(ListType listType);

/// So many names in random order. Each rule makes at most its amount; what they leave open comes from the lists, then from numbers.
std::vector<std::string> GenerateNickNames(int value, const std::vector<NickNamesGenerationSettings>& settings);
}
