/*
 * Loads files through a server that can be told to cut, slow, falsify or withhold its answers,
 * then checks what the client reports, what lies on disk and which byte ranges were asked for.
 * Faults are set before the request is sent; one given a count as its last argument wears off
 * after that many answers, so that the client can recover. Requests work in the background, so a
 * test waits for the request or for the pool before it looks at the outcome.
 */
#include "engine/web/web.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/base/file.h"
#include "engine/base/pool.h"
#include "engine/device/device.h"
#include "engine/web/background_transfer.h"
#include "engine/web/resumed_download.h"
#include "engine/web/retries.h"
#include "tests/engine_fixture.h"
#include "tests/peers/content_server.h"
#include "tests/test_folder.h"

using namespace engine;

namespace {

class Web : protected TestFolder, public EngineTest {
 protected:
  Web() {
    std::ofstream(folder + "/5% b.txt") << "hello";
    std::ofstream(folder + "/file") << std::string(300000, 'x');
  }

  // Sets up everything before `send()`, which doesn't wait: the caller gets a request under way.
  // The timeout of 1 is what lets a request to a silent server fail soon.
  Ref<WebRequest> Get(const std::string& address, const std::string& file = "") {
    auto request = New<WebRequest>(address);
    if (!file.empty()) request->saveTo(file);
    request->setTimeout(1);
    request->send();
    return request;
  }

  ContentServer server{folder};
};

}  // namespace

TEST_F(Web, LoadsFromServersAndFromDisk) {
  // In the URL `%2E` becomes a dot, while `% b` is no escape and stays as it is. The plain path is
  // taken literally.
  for (std::string address : {"file://" + folder + "/5% b%2Etxt", folder + "/5% b.txt"}) {
    auto request = Get(address);
    waitNow(request);
    EXPECT_EQ(request->text(), "hello") << request->error();
    EXPECT_FALSE(request->failed());
  }
  auto request = Get(server.address() + "/file", folder + "/new/copy");
  EXPECT_FALSE(request->done());
  waitNow(request);
  EXPECT_EQ(request->status(), 200);
  EXPECT_EQ(request->downloadedBytes(), 300000u);
  EXPECT_EQ(std::filesystem::file_size(folder + "/new/copy"), 300000u);
}

TEST_F(Web, TellsEveryFailureAndLeavesNoHalfFile) {
  using Fault = ContentServer::Fault;
  struct Case {
    Fault fault;
    int amount;
    bool http;
  };
  for (auto [fault, amount, http] : std::initializer_list<Case>{
           {Fault::Cut, 1000, false}, {Fault::Status, 500, true}, {Fault::Silent, 0, false}}) {
    SCOPED_TRACE(static_cast<int>(fault));
    server.heal();
    server.fault("file", fault, amount);
    auto request = Get(server.address() + "/file", folder + "/copy");
    waitNow(request);
    EXPECT_TRUE(request->failed());
    EXPECT_EQ(request->httpError(), http);
    EXPECT_EQ(request->networkError(), !http);
    EXPECT_FALSE(std::filesystem::exists(folder + "/copy"));
  }
  for (std::string address :
       {folder + "/nothing", std::string("http://127.0.0.1:1/"), server.address() + "/nothing"}) {
    auto request = Get(address);
    waitNow(request);
    EXPECT_TRUE(request->failed()) << address;
  }
}

TEST_F(Web, AFileGoesOnWhereTheLineWasLost) {
  // The rest of a download by a run that was killed.
  const std::string left = folder + "/copy.part1";
  std::ofstream(left) << "something else";
  server.fault("file", ContentServer::Fault::Cut, 1000, 9);
  auto request = New<WebRequest>(server.address() + "/file");
  request->saveTo(folder + "/copy");
  request->persist();
  request->send();
  waitNow(request);
  EXPECT_EQ(request->error(), "");
  EXPECT_EQ(request->downloadedBytes(), 300000u);
  EXPECT_TRUE(toText(*readFile(folder + "/copy")) == std::string(300000, 'x'));
  // Nine answers of 1000 bytes each were kept, so the tenth request starts at 9000. Had the 14
  // bytes left over been counted in, it would start elsewhere.
  EXPECT_EQ(server.requests().back(), "GET /file bytes=9000-");
  EXPECT_FALSE(std::filesystem::exists(left));
}

TEST_F(Web, ADownloadGoesOnWhereAFailedOneEnded) {
  server.fault("file", ContentServer::Fault::Cut, 1000, 1);
  // The fault holds for one answer. The first request isn't persistent and fails after 1000 bytes;
  // a new request for the same file picks these up.
  for (bool fails : {true, false}) {
    auto request = Get(server.address() + "/file", folder + "/copy");
    waitNow(request);
    EXPECT_EQ(request->failed(), fails) << request->error();
  }
  EXPECT_EQ(server.requests().back(), "GET /file bytes=1000-");
  EXPECT_TRUE(toText(*readFile(folder + "/copy")) == std::string(300000, 'x'));
}

TEST_F(Web, ALongAnswerIsNotKeptInMemory) {
  server.fault("file", ContentServer::Fault::TooMuch, 32 << 20);
  auto request = New<WebRequest>(server.address() + "/file");
  request->send();
  waitNow(request);
  EXPECT_EQ(request->error(), "The answer is too long to be kept in memory");
  EXPECT_TRUE(request->body().empty());
}

// A server that sends a byte now and then could hold the player at the login for ever.
TEST_F(Web, AServerThatHardlySendsCountsAsLost) {
  server.fault("file", ContentServer::Fault::Drip, 20);
  auto request = New<WebRequest>(server.address() + "/file");
  request->setTimeout(1);
  request->send();
  waitNow(request);
  EXPECT_TRUE(request->networkError());

  // Reports a network again and again, so that no try waits.
  std::jthread network([](const std::stop_token& over) {
    while (!over.stop_requested()) {
      Retries::hurry();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the tries need the lock, too
    }
  });
  ResumedDownload download;
  download.url = server.address() + "/file";
  download.file = folder + "/copy";
  download.stallSeconds = 1;
  EXPECT_THROW(download.run(), Error);
  // Bytes did arrive, so the tries failed because they came too slowly, not because the line was
  // dead.
  EXPECT_GT(download.done, 0);
}

TEST_F(Web, AFileEndsWhereItsKnownLengthSaysThoughTheServerGoesOn) {
  server.fault("file", ContentServer::Fault::Endless, 10 << 20);
  auto request = New<WebRequest>(server.address() + "/file");
  request->saveTo(folder + "/copy", 1000);
  request->send();
  waitNow(request);
  EXPECT_EQ(request->error(), "");
  EXPECT_EQ(toText(*readFile(folder + "/copy")), std::string(1000, 'x'));
  EXPECT_EQ(request->downloadedBytes(), 1000u);
}

TEST_F(Web, AnUnfinishedRequestCanBeDisposed) {
  server.fault("file", ContentServer::Fault::Slow, 100);
  auto request = Get(server.address() + "/file", folder + "/copy");
  while (request->downloadedBytes() == 0) std::this_thread::yield();
  request->dispose();
  // Lets the worker come to its end first, or a file it still leaves behind would go unnoticed.
  waitForPool();
  EXPECT_FALSE(std::filesystem::exists(folder + "/copy"));
  engine.step();
  EXPECT_FALSE(request->done());
}

TEST_F(Web, SilentServersHoldUpNoOtherWork) {
  server.fault("file", ContentServer::Fault::Silent);
  std::vector<Ref<WebRequest>> silent;
  for (int i = 0; i < 100; ++i) {
    silent.push_back(New<WebRequest>(server.address() + "/file"));
    silent.back()->send();
  }
  // If each silent request kept a worker of the pool, a hundred of them could leave none for this
  // file.
  auto file = Get(folder + "/5% b.txt");
  waitNow(file);
  engine.step();
  for (const auto& request : silent) {
    EXPECT_FALSE(request->done());
    request->dispose();
  }
}

// Each of these processes ends while a worker begins its first transfer.
TEST_F(Web, TheProcessMayEndDuringARequest) {
  // Runs the binary anew for each child instead of only forking, since a fork would copy just the
  // calling thread, without the others that work here.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  for (int milliseconds : {0, 2, 5, 15, 50}) {
    SCOPED_TRACE(milliseconds);
    auto quit = [&] {
      alarm(20);  // ends the process if it hangs
      New<WebRequest>("https" + server.address().substr(4) + "/file")->send();
      std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
      // Runs the destructors of static objects while a worker may still be busy, which `_exit`
      // would not.
      std::exit(0);
    };
    EXPECT_EXIT(quit(), testing::ExitedWithCode(0), "");
  }
}

TEST_F(Web, ABackgroundTransferGoesOnInTheNextRun) {
  // The transfer's file name is relative to this folder, so it must be set before `start()`, and
  // again for the second engine.
  device().persistentFolder = folder + "/saved";
  server.fault("file", ContentServer::Fault::Slow, 20);
  auto transfer = BackgroundTransfer::start(server.address() + "/file", "new/copy");
  while (transfer->downloadedBytes() == 0) std::this_thread::yield();
  transfer = none;
  engine.finish();
  waitForPool();
  EXPECT_FALSE(std::filesystem::exists(folder + "/saved/new/copy"));

  // Stands for the next run of the program. No transfer is started in it: `all()` finds the one
  // begun before, which is complete once the pool has come to rest.
  CheckedEngine next;
  device().persistentFolder = folder + "/saved";
  auto known = BackgroundTransfer::all();
  ASSERT_EQ(known.size(), 1u);
  waitForPool();
  EXPECT_EQ(known[0]->status(), BackgroundTransfer::Status::Done);
  EXPECT_EQ(std::filesystem::file_size(folder + "/saved/new/copy"), 300000u);
  // The `bytes=` matters here, as `1000-` ends with `0-`, too.
  EXPECT_FALSE(server.requests().back().ends_with("bytes=0-"));
  known[0]->remove();
  EXPECT_TRUE(BackgroundTransfer::all().empty());
}

TEST_F(Web, ABrokenDownloadGoesOnWhereItsFileEnds) {
  using Fault = ContentServer::Fault;
  const std::string whole(300000, 'x'), file = folder + "/copy";
  struct Case {
    size_t before;  // bytes on disk, of which the server may know nothing
    std::vector<std::pair<Fault, int>> faults;
    std::vector<std::string> asked;
  };
  // The file's length is the first offset asked for. If that lies beyond the server's file
  // (300001), or the answer is for another range (900), the download begins again at 0, while a
  // server that ignores the range and sends the whole file needs no second request. Cuts move the
  // offset: 1000 + 500 = 1500, then 1501.
  for (const auto& [before, faults, asked] : std::initializer_list<Case>{
           {0, {}, {"0-"}},
           {1000, {}, {"1000-"}},
           {300000, {}, {"300000-"}},
           {300001, {}, {"300001-", "0-"}},
           {1000, {{Fault::IgnoreRange, 0}}, {"1000-"}},
           {1000, {{Fault::OtherRange, 900}}, {"1000-", "0-"}},
           {1000, {{Fault::Cut, 500}, {Fault::Cut, 1}}, {"1000-", "1500-", "1501-"}},
       }) {
    SCOPED_TRACE(before);
    std::ofstream(file) << std::string(before, 'x');
    for (auto [fault, amount] : faults) server.fault("file", fault, amount, 1);
    const size_t earlier = server.requests().size();
    ResumedDownload download;
    download.url = server.address() + "/file";
    download.file = file;
    EXPECT_TRUE(download.run());
    // Counts what lay on disk before, too, not only what was received.
    EXPECT_EQ(download.done, 300000);
    EXPECT_EQ(download.total, 300000);
    EXPECT_TRUE(toText(*readFile(file)) == whole);
    std::vector<std::string> expected;
    for (const std::string& range : asked) expected.push_back("GET /file bytes=" + range);
    auto requests = server.requests();
    EXPECT_EQ(std::vector(requests.begin() + earlier, requests.end()), expected);
  }
  ResumedDownload download;
  download.url = server.address() + "/file";
  download.file = file;
  std::filesystem::resize_file(file, 10);
  // Without a count each try is cut before its first byte, so `run()` gains nothing and throws in
  // the end. Being cancelled is no failure: it returns false. Both leave the 10 bytes in place.
  server.fault("file", Fault::Cut, 0);
  EXPECT_THROW(download.run(), Error);
  download.cancelled = [] { return true; };
  EXPECT_FALSE(download.run());
  EXPECT_EQ(std::filesystem::file_size(file), 10u);
}
