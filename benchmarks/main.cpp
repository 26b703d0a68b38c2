#include "engine/core/log.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    Log::SetPrintLevel(Log::Level::Error);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
