// Plays the samples, and a player who does anything, and fails where a picture shows something wrong for a moment.
#include <map>
#include <regex>
#include <sstream>

#include "tests/host/client_program.h"

namespace {

// A regular expression in each line, for kind and path of what may appear; what follows a # is the reason.
std::vector<std::regex> Allowed() {
  std::vector<std::regex> allowed;
  // The path is relative, so the tests have to run from the root of the sources. If the file can't
  // be opened the list stays empty, and each reported picture counts as a fault.
  std::ifstream file("tests/host/allowed_in_pictures.txt");
  for (std::string line; std::getline(file, line);) {
    // A # makes a comment just in the first column; elsewhere it belongs to the expression.
    if (!line.empty() && line[0] != '#') allowed.emplace_back(line);
  }
  return allowed;
}

struct Play {
  std::string script;
  int rate;  // frames a second
  int seed = 0;

  // Google Test takes letters, digits and underscores in such names, hence the folder is dropped:
  // content/samples/x at 30 becomes x_30.
  std::string name() const {
    return fs::path(script).filename().string() + "_" + std::to_string(rate);
  }
  friend void PrintTo(const Play& play, std::ostream* out) { *out << play.name(); }
};

std::vector<Play> Plays() {
  std::vector<Play> plays;
  for (int rate : {15, 30, 60}) {
    for (const std::string& name : Samples()) plays.push_back({"content/samples/" + name, rate});
    // The rate is also the seed, which gives the random player three different runs that can be
    // repeated.
    plays.push_back({"tests/host/random_play", rate, rate});
  }
  return plays;
}

struct Pictures : ClientProgram, testing::WithParamInterface<Play> {};

}  // namespace

TEST_P(Pictures, ShowNothingWronglyForAMoment) {
  const auto& [script, rate, seed] = GetParam();
  setenv("SEED", std::to_string(seed).c_str(), true);
  static const std::vector<std::regex> allowed = Allowed();
  const std::string options = "--content " + content.string() + " --offline --seconds 120 --step " +
                              std::to_string(1.0 / rate) + " --script " + script + ".lua --watch ";
  for (const char* kind : {"moments", "late"}) {
    // The second run must not go on from what the first has saved.
    fs::remove_all(content / "saved");
    Outcome run = Client(options + kind, WATCHED_PROGRAM);
    // A program that ends early reports no pictures, and the loop below would pass; this line in
    // its output shows that it came to its end.
    EXPECT_NE(run.text.find(" frames, median"), std::string::npos) << run.text;
    std::istringstream lines(run.text);
    for (std::string line, word, count, what, path; std::getline(lines, line);) {
      std::istringstream columns(line);
      if (!std::getline(columns, word, '\t') || word != "Picture") continue;
      // Columns are parted by tabs. "Picture", "3", "late", "a/b" gives the fault "late a/b"; the
      // count isn't judged. An expression has to match the whole fault, not a part of it.
      std::getline(std::getline(std::getline(columns, count, '\t'), what, '\t'), path, '\t');
      std::string fault = what + " " + path;
      auto matches = [&](const std::regex& one) { return std::regex_match(fault, one); };
      EXPECT_TRUE(std::ranges::any_of(allowed, matches)) << line;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Sample, Pictures, testing::ValuesIn(Plays()),
                         [](const auto& play) { return play.param.name(); });
