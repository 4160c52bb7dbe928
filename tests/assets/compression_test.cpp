/*
 * Checks compression and archive handling against gzip, xz and zip, which run through the shell in
 * the test's folder. Data goes both ways: what a tool packed is unpacked by the client, and what
 * the client packed goes back through the tool, so an error shared by the client's own two halves
 * can't hide. The later tests turn to the packs of FilePacker, which are written whole, then
 * damaged byte by byte. Errors that the client logs are announced with expectError before the call
 * that causes them.
 */
#include "client/assets/compression.h"

#include <filesystem>

#include "client/assets/patch/file_packer.h"
#include "client/core/lua/lua_state.h"
#include "client/core/ufile.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

namespace fs = std::filesystem;

class CompressionTest : public ClientTest {
 protected:
  CompressionTest() { fs::create_directories(folder); }

  // Runs an ordinary tool in the test's folder.
  void Tool(const std::string& command) {
    // The parentheses make one group of the command, so /dev/null takes what the whole of it
    // prints, while a redirection inside it, such as "> packed", still goes to its own file. A
    // failed ASSERT leaves just this helper, and the test goes on after it.
    ASSERT_EQ(std::system(("cd " + folder + " && (" + command + ") >/dev/null").c_str()), 0)
        << command;
  }
  void Save(const std::string& name, const std::string& text) {
    UFile::CreateFile(folder + "/" + name, text);
  }
  Bytes Read(const std::string& name) {
    // A file that can't be read counts as empty, so a missing output shows up as a failed
    // comparison.
    return UFile::ReadFile(folder + "/" + name, FileShare::Read).value_or(Bytes());
  }
  std::string Text(const std::string& name) { return engine::toText(Read(name)); }
};

// Refuses the entry called skipped and writes down the entries that were unpacked, followed by the
// result.
struct Listener : UnzipCallback {
  bool OnPreUnzip(const ZipEntry& entry) override { return entry.Name != skipped; }
  void OnPostUnzip(const ZipEntry& entry) override { log += entry.Name + " "; }
  void OnFinished(bool result) override { log += result ? "yes" : "no"; }
  std::string skipped, log;
};

std::string Long() {
  std::string text;
  // The numbers 0, 919, 838, 757 and so on repeat after 1000 steps. Such a round has 10 + 180 +
  // 2700 = 2890 digits, so the 50 rounds give 144500 characters that compress well. The largest
  // product, 49999 * 7919, still fits in an int.
  for (int i = 0; i < 50000; ++i) text += std::to_string(i * 7919 % 1000);
  return text;
}

}  // namespace

TEST_F(CompressionTest, ExchangesBuffersWithTheOrdinaryTools) {
  struct Case {
    Compression::Algorithm algorithm;
    const char *pack, *unpack;
  };
  // The second gzip case joins two streams, the first nine bytes and the rest from the tenth on.
  // Whoever stops at the end of the first stream loses the rest.
  for (const Case& tool : std::initializer_list<Case>{
           {Compression::GZIP, "gzip -c plain > packed", "gzip -dc < ours > back"},
           {Compression::GZIP, "(head -c 9 plain | gzip; tail -c +10 plain | gzip) > packed",
            "gzip -dc < ours > back"},
           {Compression::LZMA, "xz --format=lzma -c plain > packed",
            "xz --format=lzma -dc < ours > back"}}) {
    for (const std::string& text : {std::string(), std::string("a"), Long()}) {
      SCOPED_TRACE(tool.pack + std::to_string(text.size()));
      Save("plain", text);
      Tool(tool.pack);
      EXPECT_TRUE(Compression::Uncompress(Read("packed"), tool.algorithm) == engine::toBytes(text));
      Save("ours", engine::toText(Compression::Compress(engine::toBytes(text), tool.algorithm)));
      Tool(tool.unpack);
      EXPECT_TRUE(Text("back") == text);
    }
  }
}

TEST_F(CompressionTest, PacksPartsAndRefusesDamage) {
  const Bytes plain = engine::toBytes(Long());
  for (auto algorithm : {Compression::GZIP, Compression::LZMA, Compression::ZLIB}) {
    Bytes packed = Compression::Compress(plain, 10, 2000, algorithm);
    // The header of this format has one byte of properties, four for the size of the dictionary
    // and then eight for the unpacked length, lowest byte first: 2000 is 0x7d0, hence d0 07.
    if (algorithm == Compression::LZMA) {
      EXPECT_EQ(Bytes(packed.begin() + 5, packed.begin() + 13), (Bytes{0xd0, 7, 0, 0, 0, 0, 0, 0}));
    }
    // Two bytes in front of the packed data show that the offset is respected.
    Bytes inside(2 + packed.size());
    std::ranges::copy(packed, inside.begin() + 2);
    EXPECT_EQ(Compression::Uncompress(inside, 2, static_cast<int>(packed.size()), algorithm),
              Bytes(plain.begin() + 10, plain.begin() + 2010));
    // Half a stream has to throw instead of returning what could be unpacked so far.
    packed.resize(packed.size() / 2);
    EXPECT_THROW(Compression::Uncompress(packed, algorithm), std::runtime_error);
    EXPECT_THROW(Compression::Uncompress({}, algorithm), std::runtime_error);
    EXPECT_THROW(Compression::Compress({1}, 1, 1, algorithm), std::out_of_range);
  }
  // For a value that names no algorithm the bytes come back as they were.
  EXPECT_EQ(Compression::Compress({5}, static_cast<Compression::Algorithm>(7)), Bytes{5});
}

TEST_F(CompressionTest, ExtractsArchivesOfTheZipTool) {
  Save("a/b.txt", "b");
  Save("c.txt", Long());
  Tool("zip -P secret -r archive.zip a c.txt");
  auto listener = New<Listener>();
  std::atomic<bool> stop{false};
  EXPECT_TRUE(
      Compression::UnzipFile(folder + "/archive.zip", folder + "/out", stop, "secret", listener));
  // The tool also stores an entry for the folder a/ itself, but the listener hears of files alone.
  EXPECT_EQ(listener->log, "a/b.txt c.txt yes");
  EXPECT_TRUE(Text("out/c.txt") == Long());

  listener->log.clear();
  listener->skipped = "c.txt";
  // An entry that the listener refuses is left out without making the call fail.
  EXPECT_TRUE(Compression::UnzipFile(Read("archive.zip"), folder + "/less", "secret", listener));
  EXPECT_FALSE(fs::exists(folder + "/less/c.txt"));
  // Of the two files in the archive this returns the content of one, a/b.txt.
  EXPECT_EQ(Compression::UnzipBytes(Read("archive.zip"), "secret", none), Bytes{'b'});

  engine.expectError("[Compression.UnzipFile]: ");
  EXPECT_EQ(Compression::UnzipBytes(Read("archive.zip"), "wrong", none), std::nullopt);
  engine.expectError("[Compression.UnzipFile]: ");
  EXPECT_FALSE(Compression::UnzipFile(folder + "/archive.zip", folder + "/none", stop, "wrong"));
  engine.expectError("[ZipUtility.UnzipFile]: ");
  EXPECT_FALSE(Compression::UnzipFile(folder + "/c.txt", folder + "/none", stop));
  // The flag is set before the call begins, so the listener hears of no entry, just of the failed
  // end.
  stop = true;
  listener->log.clear();
  EXPECT_FALSE(
      Compression::UnzipFile(folder + "/archive.zip", folder + "/none", stop, "", listener));
  EXPECT_EQ(listener->log, "no");

  LuaState lua;
  const std::string names = "('" + folder + "/archive.zip', '" + folder + "/lua', ";
  Args unzipped =
      lua.Run("return Client.Compression.UnzipFile" + names + "false, 'secret', nil)", "test");
  EXPECT_TRUE(unzipped.Get<bool>(0));
  EXPECT_EQ(Text("lua/a/b.txt"), "b");
}

TEST_F(CompressionTest, ASmallArchiveDoesntFillTheMemory) {
  // Zeros shrink to a tiny part of their 100 MB, so the size of the archive says nothing about the
  // memory that its content needs.
  Tool("truncate -s 100M zeros && zip -1 archive.zip zeros");
  engine.expectError("zeros is too large");
  EXPECT_EQ(Compression::UnzipBytes(Read("archive.zip"), "", none), std::nullopt);
}

TEST_F(CompressionTest, WritesNothingOutsideTheFolder) {
  Save("in/x.txt", "x");
  // Both names have eight bytes, so the lengths and offsets stored in the archive stay right after
  // the replacement.
  Tool("cd in && zip ../evil.zip ../in/x.txt && cd .. && sed -i 's|in/x.txt|../x.txt|g' evil.zip");
  EXPECT_THROW(Compression::UnzipFile(Read("evil.zip"), folder + "/out", "", none),
               std::runtime_error);
  EXPECT_FALSE(fs::exists(folder + "/x.txt"));
}

TEST_F(CompressionTest, APackThatLiesInItsFolderIsMadeAnewWithoutItself) {
  Save("p/x.txt", std::string(100000, 'x'));
  const std::string pack = folder + "/p/pack";
  // The second round finds the pack of the first one in the folder and must not put it into the
  // new pack.
  for (int i = 0; i < 2; ++i) FilePacker::PackFiles(folder + "/p", pack);
  EXPECT_EQ(FilePacker::ListFiles(pack).size(), 1u);
}

TEST_F(CompressionTest, PacksFoldersAndTakesThemApart) {
  Save("p/x.txt", "old x");
  Save("p/sub/y.txt", "yy");
  Save("p/empty", "");
  const std::string pack = folder + "/packs/p.pack", target = folder + "/T";
  FilePacker::PackFiles(folder + "/p/", pack);
  std::string progress;
  // The cast cuts the fraction off: with three files the shares 1/3, 2/3 and 1 become 33, 66 and
  // 100.
  auto note = [&](float share) { progress += std::to_string(static_cast<int>(share * 100)) + " "; };
  // The old file is longer than the packed one, so a rest of it would remain if it were merely
  // written over.
  Save("T/x.txt", "something longer");
  EXPECT_TRUE(FilePacker::UnPackFiles(pack, target, note, true, false));
  EXPECT_EQ(progress, "33 66 100 ");
  EXPECT_EQ(Text("T/x.txt"), "old x");
  EXPECT_EQ(Text("T/sub/y.txt"), "yy");
  // A single file is found by its bare name and lands below p/ in the target, unlike the files of
  // UnPackFiles.
  EXPECT_TRUE(FilePacker::UnpackSingleFile(pack, target, "y.txt", true));
  EXPECT_EQ(Text("T/p/sub/y.txt"), "yy");
  EXPECT_TRUE(FilePacker::UnpackSingleFile(pack, target, "x.txt", true));
  EXPECT_EQ(Text("T/p/x.txt"), "old x");
  EXPECT_TRUE(FilePacker::UnpackSingleFile(pack, target, "nothing", true));
  EXPECT_TRUE(FilePacker::CheckFileIntegrality(pack));
  // Folders stand where the files x.txt and empty should go.
  Save("busy/x.txt/file", "");
  Save("busy/empty/file", "");
  engine.expectError("change old file name fail ");
  EXPECT_FALSE(FilePacker::UnPackFiles(pack, folder + "/busy", none, true, false));

  // Whatever is wrong with a pack is told, and nothing is written outside the folder.
  Bytes whole = *UFile::ReadFile(pack, FileShare::Read);
  // Begins with the whole pack each time, so that the damages don't add up.
  auto broken = [&](auto change) {
    Bytes bytes = whole;
    change(bytes);
    UFile::CreateFile(pack, bytes);
  };
  broken([](Bytes& bytes) { bytes.pop_back(); });
  EXPECT_FALSE(FilePacker::CheckFileIntegrality(pack));
  engine.expectError("md5 对比失败 x.txt");
  EXPECT_FALSE(FilePacker::UnPackFiles(pack, target, none, true, false));
  // As a signed number with its lowest byte first, the start of the pack becomes 0, 2147483647 and
  // -1.
  for (auto length : {Bytes{0, 0, 0, 0}, Bytes{255, 255, 255, 127}, Bytes{255, 255, 255, 255}}) {
    broken([&](Bytes& bytes) { std::copy(length.begin(), length.end(), bytes.begin()); });
    if (length[0] != 0) engine.expectError("The pack is damaged");
    EXPECT_FALSE(FilePacker::UnPackFiles(pack, target, none, true, false));
  }
  // Both pieces have five bytes, so the change leads the path out of the folder without shifting
  // anything in the pack.
  broken([](Bytes& bytes) {
    std::string text = engine::toText(bytes);
    text.replace(text.find("sub/y"), 5, "../yy");
    bytes = engine::toBytes(text);
  });
  engine.expectError("leads out of its folder");
  EXPECT_FALSE(FilePacker::UnPackFiles(pack, target, none, false, false));
  EXPECT_FALSE(fs::exists(folder + "/yy.txt"));
}

}  // namespace client
