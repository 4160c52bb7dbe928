#pragma once
#include <gtest/gtest.h>

#include "engine/testing.h"

// An engine that fails its test when something went wrong unannounced. Declared first in a test, or
// used through EngineTest, it outlives everything else there.
struct CheckedEngine : engine::TestEngine {
  ~CheckedEngine() {
    for (const std::string& problem : finish()) ADD_FAILURE() << problem;
  }
};

class EngineTest : public testing::Test {
 protected:
  CheckedEngine engine;
};
