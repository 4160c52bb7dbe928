/*
 * Runs UImageDownloader against a ContentServer whose pictures differ in width, so that a callback
 * can tell which one it got. Ask() starts a download and notes the answer in heard, and Finish()
 * steps the engine until all tries are over. The tests then compare heard with the number of
 * requests that reached the server, which shows whether a picture was shared, read from its file
 * or asked for again.
 */
#include "client/ui/widgets/uimage_downloader.h"

#include <gmock/gmock.h>

#include <thread>

#include "client/core/game_define.h"
#include "client/core/threads/task_manager.h"
#include "engine/base/file.h"
#include "engine/frame/time.h"
#include "engine/graphics/picture.h"
#include "engine/scene/scene_object.h"
#include "tests/client_fixture.h"
#include "tests/peers/content_server.h"

namespace client {
namespace {

namespace fs = std::filesystem;
using engine::Picture;
using engine::Texture;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Fault = ContentServer::Fault;

class ImageDownloader : public ClientTest {
 protected:
  // The widths follow the order of the names: sea is 1 wide, land 2, wood 3 and hill 4.
  ImageDownloader() {
    int width = 1;
    for (const char* name : {"sea", "land", "wood", "hill"}) {
      Serve(name + std::string(".png"), PngOf(width++));
    }
  }
  static std::string PngOf(int width) {
    return engine::toText(engine::writePng({{width, 1}, std::vector<engine::Color32>(width)}));
  }
  void Serve(const std::string& name, const std::string& content) {
    engine::writeFile(folder + "/server/" + name, content);
  }

  // Notes the name and width of a picture when it comes.
  void Ask(const std::string& name) {
    Vorn::UI::UImageDownloader::Instance()->DownloadImage(
        server.address() + "/" + name, [=, this](const Ref<Texture>& texture, const std::string&) {
          heard.push_back(name + " " + std::to_string(texture->width));
        });
  }
  void Finish() {
    engine.finishAll = true;
    engine.steps(200);  // long enough for all tries
    engine.finishAll = false;
  }
  static fs::path Kept(const std::string& name) { return GameDefine::CacheImgPath() + name; }

  std::vector<std::string> heard;
  ContentServer server{folder + "/server"};
};

TEST_F(ImageDownloader, CallersShareADownloadAndTheNextOneIsReadFromItsFile) {
  Ask("sea.png");
  // This caller stands between two others. The one after it is heard only if an exception in one
  // callback doesn't stop the rest.
  Vorn::UI::UImageDownloader::Instance()->DownloadImage(
      server.address() + "/sea.png",
      [](const Ref<Texture>&, const std::string&) { throw std::runtime_error("no screen"); });
  Ask("sea.png");
  engine.expectError("callBack error no screen");
  Finish();
  EXPECT_THAT(heard, ElementsAre("sea.png 1", "sea.png 1"));
  Ask("sea.png");
  Finish();
  EXPECT_EQ(heard.size(), 3u);
  // Four calls made one request: the first three shared it, and the last was served from the file.
  EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(ImageDownloader, ThreeLoadAtOnceAndASilentServerIsAskedAgain) {
  server.fault(".png", Fault::Silent);
  for (const char* name : {"sea.png", "land.png", "wood.png", "hill.png"}) Ask(name);
  engine.steps(10);
  while (server.requests().size() < 3) engine.step(0);
  // Four pictures were asked for, but the fourth waits because three places are taken by requests
  // without an answer.
  EXPECT_EQ(server.requests().size(), 3u);
  server.heal();
  // Twelve seconds take the silent requests past their time limit, so that they are given up and
  // tried again.
  engine.advanceReal(12);
  // The first picture that waits gets the first free place. It has waited long, and is tried all
  // the same.
  for (int i = 0; i < 20000 && heard.size() < 4; ++i) {
    // The server answers on real time, so the loop sleeps a little and lets game time advance only
    // in every 200th round.
    engine.step(i % 200 == 0 ? 0.1 : 0);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_THAT(heard, UnorderedElementsAre("sea.png 1", "land.png 2", "wood.png 3", "hill.png 4"));
  // The three silent requests and four answered ones make 7.
  EXPECT_EQ(server.requests().size(), 7u);
}

TEST_F(ImageDownloader, WhatIsKeptOrNoLongerWantedWaitsForNoServer) {
  Ask("hill.png");
  Finish();
  server.fault(".png", Fault::Silent);
  auto list = New<Object>();
  for (int i = 0; i < 9; ++i) {
    // The callback is tied to the list, so it counts as unwanted once the list is gone. Three of
    // the nine requests go out, and six wait.
    Vorn::UI::UImageDownloader::Instance()->DownloadImage(
        server.address() + "/" + std::to_string(i) + ".png",
        {list, [](const Ref<Texture>&, const std::string&) {}});
  }
  // This picture is already in its file, so it must arrive although the silent server holds all
  // three places.
  Ask("hill.png");
  while (heard.size() < 2) engine.step(0);
  list = none;  // the list has scrolled on, so nobody wants the picture
  server.heal();
  engine.advanceReal(12);
  Ask("sea.png");
  Finish();
  EXPECT_THAT(heard, ElementsAre("hill.png 4", "hill.png 4", "sea.png 1"));
  // One request for the hill, three silent ones and one for the sea. The silent ones aren't
  // repeated, and the six that waited are never sent.
  EXPECT_EQ(server.requests().size(), 5u);
}

TEST_F(ImageDownloader, AGameThatWentBackToItsStartStillGetsPictures) {
  Ask("sea.png");
  // The object that runs tasks disappears in the middle of a download. Both the picture already
  // asked for and the next one must still arrive.
  engine::destroyNow(TaskManager::singleton()->object());
  engine.advanceReal(12);
  Ask("land.png");
  Finish();
  EXPECT_THAT(heard, UnorderedElementsAre("sea.png 1", "land.png 2"));
}

TEST_F(ImageDownloader, WhatIsNoPictureIsNeverKeptNorAskedForAgain) {
  // Bytes 16 to 23 of a PNG hold its width and height, highest byte first, so 0 1 0 0 means 65536.
  // The length of 8 is given because the text contains zeros.
  std::string huge = PngOf(1);
  // The picture claims 65536 x 65536 pixels.
  huge.replace(16, 8, std::string("\0\1\0\0\0\1\0\0", 8));
  Serve("huge.png", huge);
  Serve("text.png", "<html>");
  Serve("empty.png", "");
  // The signature and header take 33 bytes, so a cut at 40 leaves a valid size without any picture
  // data.
  Serve("half.png", PngOf(900).substr(0, 40));
  server.fault("sea.png", Fault::Cut, 20);
  server.fault("land.png", Fault::Status, 500);
  for (const char* name :
       {"huge.png", "text.png", "empty.png", "half.png", "sea.png", "land.png", "missing.png"}) {
    Ask(name);
  }
  engine.expectError("http error");
  engine.expectError("do not support url address");
  Vorn::UI::UImageDownloader::Instance()->DownloadImage(
      "address", [this](const Ref<Texture>&, const std::string& url) { heard.push_back(url); });
  Finish();
  // The second round shows that no more tries follow. The huge, empty and half files are asked for
  // once each. The text, the cut sea, the failing land and the missing file get five tries each,
  // which makes 23 requests.
  Finish();
  EXPECT_THAT(heard, IsEmpty());
  // A picture that didn't come is tried again, also when a Wi-Fi sends its own page.
  EXPECT_EQ(server.requests().size(), 3u + 4 * 5);
  EXPECT_FALSE(fs::exists(GameDefine::CacheImgPath()));
}

TEST_F(ImageDownloader, ABrokenFileIsReplacedAndAFullDiskKeepsNone) {
  engine::writeFile(Kept("sea.png"), PngOf(1).substr(0, 30));
  // Every write to /dev/full fails as on a full disk. The link catches the picture at the
  // temporary name under which it is written first.
  fs::create_symlink("/dev/full", Kept("land.png.new"));
  engine.expectError("write file error");
  Ask("sea.png");
  Ask("land.png");
  Finish();
  EXPECT_THAT(heard, UnorderedElementsAre("sea.png 1", "land.png 2"));
  EXPECT_EQ(fs::file_size(Kept("sea.png")), PngOf(1).size());
  // The picture was still shown, but a failed write must not leave a file that would later pass
  // for a good one.
  EXPECT_FALSE(fs::exists(Kept("land.png")));
}

TEST_F(ImageDownloader, AnAddressMayHaveBlanks) {
  Serve("a high hill.png", PngOf(5));
  Ask("a high hill.png");
  Finish();
  EXPECT_THAT(heard, ElementsAre("a high hill.png 5"));
}

TEST_F(ImageDownloader, PicturesAlsoComeInAMenuThatPausesTheGame) {
  // Game time stands still at this scale, so waiting and trying again must not depend on it.
  engine::Time::setScale(0);
  for (const char* name : {"sea.png", "land.png", "wood.png", "hill.png"}) Ask(name);
  Finish();
  EXPECT_EQ(heard.size(), 4u);
}

TEST_F(ImageDownloader, AddressesThatEndAlikeHaveTheirOwnPictures) {
  const std::vector<std::string> portraits{"ann/face.png 7", "bob/face.png 8", "cem/face.png 9"};
  for (const std::string& portrait : portraits) {
    // The first 12 characters are the path and the last digit is the width, so each text equals
    // the note that Ask() makes for that picture.
    Serve(portrait.substr(0, 12), PngOf(portrait.back() - '0'));
  }
  for (int round = 0; round < 2; ++round) {
    heard.clear();
    for (const std::string& portrait : portraits) Ask(portrait.substr(0, 12));
    Finish();
    EXPECT_THAT(heard, testing::UnorderedElementsAreArray(portraits));
  }
  // The second round comes from the files. Had the files been told apart by "face.png" alone, the
  // portraits would replace one another.
  EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(ImageDownloader, NoAddressLeadsOutOfTheFolder) {
  for (const char* name : {"sea.png?/..", "land.png?/.", "wood.png?/"}) Ask(name);
  Ask("hill.png?x=%2e%2e%2fout.png");
  Finish();
  // All four pictures must be shown, even those whose address ends in something that can't serve
  // as a file name.
  EXPECT_EQ(heard.size(), 4u);
  int files = 0;
  for (const auto& entry : fs::recursive_directory_iterator(folder + "/data")) {
    if (!entry.is_regular_file()) continue;
    ++files;
    // Searching the whole data folder finds a file that landed beside or above the folder for
    // pictures.
    EXPECT_EQ(entry.path().parent_path(), Kept("").parent_path());
  }
  EXPECT_EQ(files, 2);  // the picture, and whose it is
}

}  // namespace
}  // namespace client
