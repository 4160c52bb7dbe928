/*
 * Catches what Logger hands to the engine's log and compares the finished lines. The fixture puts
 * its own sink in place, which gathers the shown lines in the order they come.
 */
#include "client/core/logger.h"

#include <gmock/gmock.h>

#include <thread>

#include "client/core/text/text_format.h"
#include "engine/base/log.h"

namespace client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class LoggerTest : public testing::Test {
 protected:
  LoggerTest() {
    engine::Log::setSink([this](const engine::Log::Line& line) {
      if (line.shown) lines.push_back(line.text);
    });
  }
  // The sink holds a pointer to this fixture and must go before it does; the filter goes back to
  // Info because InitLogger narrows it for the whole process.
  ~LoggerTest() override {
    engine::Log::setSink({});
    engine::Log::setFilter(engine::Log::Level::Info);
  }

  std::vector<std::string> lines;
};

TEST_F(LoggerTest, FillsPlaceholdersOnlyWhereValuesFollow) {
  Logger::LogError("Can not found state {0}", {7});
  // Without values the text is no format, so loose braces do no harm.
  Logger::LogError("a {0} b }");
  Logger::Log("{0} and {1}", {"one", 2});
  Logger::Log(1.5f);
  Logger::LogWarning("never {0}", {1});
  Logger::Assert(true, "never {0}", {1});
  Logger::Assert(false, "left: {0}", {1});
  EXPECT_THAT(lines, ElementsAre("Can not found state 7", "a {0} b }", "one and 2", "1.5",
                                 "Assert failed! Message:\nleft: 1"));
  // Places count from zero, so {1} asks for a second value.
  EXPECT_THROW(Logger::LogError("{1}", {1}), BadFormat);
}

TEST_F(LoggerTest, WritesOnlyErrorsOnceSetUp) {
  Logger::InitLogger();
  Logger::Log("info");
  Logger::LogError("error");
  Logger::LogStackTrace("here {0}");
  EXPECT_THAT(lines, ElementsAre("error", AllOf(StartsWith("here {0}\r\n"),
                                                HasSubstr("client::Logger::LogStackTrace("))));
  // One break ends the message; more than two show several frames.
  EXPECT_GT(std::count(lines[1].begin(), lines[1].end(), '\n'), 2);
}

TEST_F(LoggerTest, KeepsLinesOfDifferentThreadsApart) {
  auto write = [](int number) {
    for (int i = 0; i < 200; ++i) Logger::LogError("{0}{0}{0}", {number});
  };
  // The sink appends without a lock, so this relies on the log calling it for one line at a time.
  std::thread one(write, 1), two(write, 2);
  one.join();
  two.join();
  EXPECT_EQ(std::count(lines.begin(), lines.end(), "111"), 200);
  EXPECT_EQ(std::count(lines.begin(), lines.end(), "222"), 200);
}

}  // namespace
}  // namespace client
