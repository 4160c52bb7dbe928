// The rules answer an event within its call, or a frame later: when all has come to rest, both must have come to the
// same. A seed decides the story (tests/host/answers/), which of its events they answer, and how.
#include <cmath>
#include <cstdlib>
#include <map>
#include <random>
#include <set>
#include <sstream>

#include "tests/host/client_program.h"

namespace {

using Facts = std::map<std::string, std::string>;

struct Answer {
  std::string event = {};
  int number = 0;  // counts the events with that name
  std::string deed = {};
};

// What a run of the story tells, by the word that begins a line.
struct Told {
  std::map<std::string, Facts> facts;
  int code = 0;
};

// Whether two facts are the same, but for the way or the share of one frame.
bool areSame(const std::string& one, const std::string& other) {
  char *endOfOne, *endOfOther;
  double a = std::strtod(one.c_str(), &endOfOne), b = std::strtod(other.c_str(), &endOfOther);
  bool areNumbers = !one.empty() && !other.empty() && !*endOfOne && !*endOfOther;
  return areNumbers ? std::abs(a - b) < (std::abs(a) > 1 ? 1 : 0.02) : one == other;
}

Facts differences(Told now, Told later) {
  if (now.code != later.code) return {{"the client", "ends otherwise"}};
  Facts &rest = now.facts["REST"], &restLater = later.facts["REST"];
  if (now.facts["FROM"] == later.facts["FROM"]) {  // in both stories the camera stands in one place
    rest.merge(now.facts["SEEN"]);
    restLater.merge(later.facts["SEEN"]);
  }
  Facts found;
  for (const auto& [key, value] : rest) {
    if (!areSame(value, restLater[key])) found[key] = value + ", but later " + restLater[key];
  }
  for (const auto& [key, value] : restLater) {
    if (!rest.contains(key)) found[key] = "nothing, but later " + value;
  }
  return found;
}

struct Answers : ClientProgram, testing::WithParamInterface<std::string> {
  Told play(int seed, const Answer& answer, int delay) {
    fs::remove_all(content / "saved");
    const std::pair<const char*, std::string> story[] = {
        {"HERE", "tests/host/answers"},  {"AREA", GetParam()},
        {"SEED", std::to_string(seed)},  {"EVENT", answer.event},
        {"DEED", answer.deed},           {"NUMBER", std::to_string(answer.number)},
        {"DELAY", std::to_string(delay)}};
    for (const auto& [name, value] : story) setenv(name, value.c_str(), 1);
    Outcome run = Run("--offline --step 0.05 --script tests/host/answers/answers.lua");
    Told told{{}, run.code};
    std::istringstream lines(run.text);
    for (std::string line, word, key; std::getline(lines, line);) {
      std::istringstream parts(line);
      if (!std::getline(parts, word, '\t') || !std::getline(parts, key, '\t')) continue;
      std::getline(parts, told.facts[word][key]);
    }
    return told;
  }

  Facts compare(int seed, const Answer& answer) {
    const Told later = play(seed, answer, 1);
    Facts found = differences(play(seed, answer, 0), later);
    for (int delay : {2, 5}) {  // what depends on the moment can't be compared
      if (found.empty()) break;
      for (const auto& [key, value] : differences(later, play(seed, answer, delay)))
        found.erase(key);
    }
    return found;
  }
};

int setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

}  // namespace

// For longer stories set ANSWERS=20, for another one ANSWERS_SEED=2.
TEST_P(Answers, WithinTheCallComeToTheSameAsAFrameLater) {
  const int seed = setting("ANSWERS_SEED", 1);
  std::mt19937 random(static_cast<unsigned>(seed));
  auto pick = [&](const Facts& facts) {
    return std::next(facts.begin(), static_cast<int>(random() % facts.size()));
  };
  Told story = play(seed, {}, 0);
  const Facts &events = story.facts["EVENT"], &deeds = story.facts["CAN"];
  EXPECT_TRUE(story.facts["FAILS"].empty()) << story.facts["FAILS"].begin()->first;
  ASSERT_FALSE(events.empty() || deeds.empty());
  for (int i = setting("ANSWERS", 3); i > 0; --i) {
    auto event = pick(events);
    int count = std::min(3, std::atoi(event->second.c_str()));
    Answer answer{event->first, 1 + static_cast<int>(random() % count), pick(deeds)->first};
    for (const auto& [what, values] : compare(seed, answer)) {
      ADD_FAILURE() << "Story " << seed << ", " << answer.event << " (" << answer.number
                    << ") is answered by: " << answer.deed << "\n  " << what << ": " << values;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Areas, Answers, testing::Values("world", "city", "shooter", "widgets"),
                         [](const auto& area) { return area.param; });
