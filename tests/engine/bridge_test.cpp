/*
 * Feeds the Bridge with a JSON text that stands in for the device's classes, then checks what
 * ask() makes of the values, which calls stay on record and how a misshapen text is refused.
 */
#include "engine/device/bridge.h"

#include <gmock/gmock.h>

#include "engine/base/json.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {
using Answers = EngineTest;
}

TEST_F(Answers, ComeFromOneText) {
  Bridge::answerFrom(R"({"Phone": {"": null, "name": "mine", "year": 2020, "weight": 0.5}})");
  EXPECT_EQ(Bridge::ask<std::string>("Phone", "name"), "mine");
  EXPECT_EQ(Bridge::ask<int>("Phone", "year"), 2020);
  EXPECT_EQ(Bridge::ask<double>("Phone", "weight"), 0.5);
  EXPECT_EQ(Bridge::ask<double>("Phone", "year"), 2020.0);  // a text doesn't tell the kinds apart
  EXPECT_EQ(Bridge::ask<int64_t>("Phone", "year"), 2020);
  // A name missing from a known class gives 0, whereas a missing class or a text asked for as a
  // number throws.
  EXPECT_EQ(Bridge::ask<int>("Phone", "anything"), 0);
  EXPECT_THROW(Bridge::ask<int>("Phone", "name"), BridgeError);
  EXPECT_THROW(Bridge::ask<int>("Watch", "year"), BridgeError);
}

TEST_F(Answers, LeaveOnlyTheLatestCallsOnRecord) {
  Bridge::answerFrom(R"({"Phone": {"": null}})");
  for (int i = 0; i < 1500; ++i) Bridge::callStatic("Phone", "call", {i});
  std::vector<Bridge::Call> calls = Bridge::takeCalls();
  // The record holds 1000 calls and drops older ones; taking them empties it.
  EXPECT_EQ(calls.size(), 1000u);
  EXPECT_EQ(calls.back().arguments.at(0), JavaValue(1499));
  EXPECT_TRUE(Bridge::takeCalls().empty());
}

TEST_F(Answers, AreRefusedByPlace) {
  const std::pair<const char*, const char*> wrong[] = {
      {"[]", "classes"},
      {R"({"Phone": 1})", "Phone"},
      {R"({"Phone": {"call": {}}})", "Phone.call"},
      {R"({"Phone": {"call": ["Object", "message"]}})", "Phone.call"},
  };
  for (const auto& [text, place] : wrong) {
    // The texts are valid JSON of the wrong shape. The init capture copies text because C++17
    // lambdas can't capture a structured binding.
    EXPECT_THAT([text = text] { Bridge::answerFrom(text); },
                testing::ThrowsMessage<BadJson>(testing::HasSubstr(place)));
  }
}
