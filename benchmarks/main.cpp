#include "engine/core/log.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    Log::PrintFrom(Log::Kind::Error);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
