#include "tests/assets/release_test.h"

namespace client {
namespace {

using UpdateTest = ReleaseTest;

// Text that doesn't repeat.
std::string Long(int seed, int size) {
  std::string text;
  for (uint32_t x = seed + 1; static_cast<int>(text.size()) < size; x = x * 1664525 + 1013904223) {
    text += std::to_string(x);
  }
  return text;
}

}  // namespace

TEST_F(UpdateTest, BringsWhatHasChangedAndNothingElse) {
  Save("Data/Same.txt", "same");
  Save("Data/Old.txt", "one");
  Release(1);
  Save("Data/Old.txt", "two");
  Release(2);
  const std::string fresh = Long(3, 200000);
  Save("Data/New.txt", fresh);
  Release(3);
  Start(1);
  EXPECT_EQ(Load("Data/Old"), "one");
  EXPECT_EQ(Update(3), "game");
  EXPECT_TRUE(Load("Data/Same") + Load("Data/Old") + Load("Data/New") == "sametwo" + fresh);
  EXPECT_EQ(server.requests(), (std::vector<std::string>{"GET /Android/1/0/3/PatchManifest.bytes",
                                                         "GET /Android/1/0/2/Default_HD.zip bytes=0-",
                                                         "GET /Android/1/0/3/Default_HD.zip bytes=0-"}));
  Restart(1);
  EXPECT_EQ(Load("Data/Old"), "two");
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(server.requests().size(), 3u);
}

}  // namespace client
