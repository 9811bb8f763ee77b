// Starts every benchmark.
#include "platform/drawing/PaintedText.h"

#include <benchmark/benchmark.h>

int main(int argc, char** argv)
{
    // tests record all painted texts; benchmarks do not, since this would take up to a third of a frame
    RecordPaintedTexts(false);
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return EXIT_FAILURE;
    benchmark::RunSpecifiedBenchmarks();
    return EXIT_SUCCESS;
}
