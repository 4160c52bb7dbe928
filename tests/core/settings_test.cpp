/*
 * Checks that a settings file is taken over whole or not at all, and that a complaint names the
 * file or the setting but repeats none of the values. Each try writes the fixture's file and loads
 * it into the static state of Settings, so later lines see what earlier ones left. A second test
 * holds the sample settings against the table in the docs, by paths relative to the working
 * directory.
 */
#include "client/core/settings.h"

#include <gmock/gmock.h>

#include <fstream>
#include <set>
#include <sstream>

#include "engine/base/file.h"
#include "engine/base/json.h"

#include "tests/test_folder.h"

namespace client {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using testing::ThrowsMessage;

class SettingsTest : protected TestFolder, public testing::Test {
 protected:
  // The temporary stream closes at the end of its statement, so the text is written out before
  // Load reads it.
  void Load(const std::string& text) {
    std::ofstream(file) << text;
    Settings::Load(file);
  }

  const std::string file = folder + "/settings.json";
};

TEST_F(SettingsTest, NamesWhatIsWrongAndKeepsTheOldOnes) {
  Load(R"({"key": "secret", "url": "http://a/b"})");
  EXPECT_EQ(Settings::Text("url"), "http://a/b");
  EXPECT_THAT([] { Settings::Text("port"); }, ThrowsMessage<BadSetting>(HasSubstr("\"port\"")));

  // Each row holds "secret" or 4711, so the check that the message keeps values to itself has
  // something to find.
  const std::pair<const char*, const char*> wrong[] = {
      {R"({"key": "secret",})", "malformed"},
      {R"({"port": 4711})", "\"port\""},
      {R"(["secret"])", "JSON object"},
  };
  for (const auto& [text, complaint] : wrong) {
    EXPECT_THAT([&] { Load(text); },
                ThrowsMessage<BadSetting>(AllOf(HasSubstr(complaint), HasSubstr(file),
                                                Not(HasSubstr("secret")), Not(HasSubstr("4711")))));
  }
  EXPECT_THAT([] { Settings::Load("nowhere.json"); },
              ThrowsMessage<BadSetting>(HasSubstr("nowhere.json")));
  EXPECT_EQ(Settings::Text("key"), "secret");
}

TEST(SampleSettings, AreAllDocumentedAndTheDocumentedAllThere) {
  std::set<std::string> documented, there;
  std::ifstream table("docs/settings.md");
  for (std::string line; std::getline(table, line);) {
    if (!line.starts_with("| `")) continue;
    // Only the first cell is kept, and it may hold several names in backquotes: text before a
    // quote goes to between, text up to the next one to name.
    std::istringstream names(line.substr(0, line.find(" | ")));
    for (std::string between, name;
         std::getline(names, between, '`') && std::getline(names, name, '`');) {
      documented.insert(name);
    }
  }
  auto json = engine::parseJson(engine::toText(engine::readFile("content/settings.json").value()));
  for (const auto& setting : json.GetObject()) there.insert(setting.name.GetString());
  EXPECT_EQ(documented, there);
}

}  // namespace
}  // namespace client
