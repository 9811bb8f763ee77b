/*
 * Runs the registered test cases inside a fresh data folder.
 */
#define DOCTEST_CONFIG_IMPLEMENT
#include "tests/support/Testing.h"

int main(int argc, char** argv)
{
    const CFreshDataFolder data;
    return doctest::Context(argc, argv).run();
}
