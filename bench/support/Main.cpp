// Starts every benchmark.
#include "platform/drawing/PaintedText.h"

#include <benchmark/benchmark.h>

int main(int argc, char** argv)
{
    RecordPaintedTexts(false);  // switched off as in the client: recording takes up to a third of a frame
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return EXIT_FAILURE;
    benchmark::RunSpecifiedBenchmarks();
    return EXIT_SUCCESS;
}
