/*
 * Checks the static file helpers of UFile against real files in a temporary folder, along with the
 * pure path functions, which touch no disk. A test builds its files through the fixture, calls one
 * or more helpers and then reads the disk back, often with other UFile calls, so a broken read can
 * also fail a test of writing. Steps within a test build on each other: later ones use the files
 * that earlier ones left. Much of what is fixed here is how missing files, occupied targets and
 * identical paths are answered.
 */
#include "client/core/ufile.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "client/core/crypt.h"
#include "engine/base/log.h"
#include "tests/test_folder.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

// TestFolder supplies the folder under which At places a name. The tests use nested names such as
// "new/folder/a.txt", so Make relies on CreateFile to create the folders in between.
class UFileTest : protected TestFolder, public testing::Test {
 protected:
  std::string At(const std::string& name) const { return folder + "/" + name; }
  void Make(const std::string& name, const std::string& text = "x") const {
    UFile::CreateFile(At(name), text);
  }
  std::string Text(const std::string& name) const { return UFile::ReadFileStr(At(name)); }
};

}  // namespace

TEST(UFile, NamesPaths) {
  // Backslashes become slashes, and the asset path starts at "Assets". A path without that part,
  // such as "a\b", comes back whole with only its slashes changed.
  EXPECT_EQ(UFile::GetRegularPath("a\\b\\c.txt"), "a/b/c.txt");
  EXPECT_EQ(UFile::AbsolutePathToAssetPath("/data/Proj\\Assets/Res/x.png"), "Assets/Res/x.png");
  EXPECT_EQ(UFile::AbsolutePathToAssetPath("a\\b"), "a/b");
}

TEST(UFile, HashesAssetNamesIntoAddresses) {
  // The folder and the ending stay readable and the rest becomes a signed 32-bit number. The
  // number isn't made from the file name alone: "icon.ua" and "ui/icon.ua" give different ones.
  // The dot in "a.b/c" belongs to the folder and so gives no ending, a lone dot at the end is
  // dropped, and so is a leading slash.
  const std::pair<std::string, std::string> cases[] = {
      {"", "371857150"},
      {"abc", "1099313834"},
      {"icon.ua", "446310571.ua"},
      {"ui/icon.ua", "ui/129415012.ua"},
      {"ui/atlas/common.ua", "ui/atlas/-1372108088.ua"},
      {"a.b/c", "a.b/372029373"},
      {"/abc.txt", "-1160181493.txt"},
      {"x.", "372029398"},
      {"é😀", "923813316"},  // lengths count 16-bit units
  };
  for (const auto& [name, address] : cases) EXPECT_EQ(UFile::AssetName2AddressPath(name), address);
}

TEST_F(UFileTest, WritesOverExistingFilesAndReadsThemBack) {
  Make("new/folder/a.txt", "a longer text");
  // The new text is 2 bytes long and the old one 13, so any rest of the old text would show in the
  // bytes and in the size. The bytes are plain UTF-8 without a byte order mark.
  UFile::WriteAllText(At("new/folder/a.txt"), "é");
  EXPECT_EQ(UFile::ReadFile(At("new/folder/a.txt"), FileShare::Read), (Bytes{0xC3, 0xA9}));
  EXPECT_EQ(UFile::GetFileSize(At("new/folder/a.txt")), 2);
  EXPECT_EQ(UFile::FileMD5(At("new/folder/a.txt")), Crypt::StringMD5("é"));

  fs::create_directory(At("full"));
  Make("full/inside");
  EXPECT_THROW(Make("full"), fs::filesystem_error);  // a folder, which stays, and nothing beside it
  EXPECT_TRUE(UFile::Exist(At("full/inside")));
  EXPECT_FALSE(UFile::Exist(At("full.new")));

  // Reading as text drops the byte order mark but keeps the line ends. Reading as lines splits at
  // "\r\n", "\n" and a lone "\r", keeps the empty line, and adds no empty item after the last line
  // end.
  Make("lines", "\xEF\xBB\xBFone\r\n\ntwo\rthree\n");
  EXPECT_EQ(Text("lines"), "one\r\n\ntwo\rthree\n");
  EXPECT_EQ(UFile::ReadAllFileLine(At("lines")),
            (std::vector<std::string>{"one", "", "two", "three"}));
  // Unlike CreateFile, WriteAllBytes doesn't create the missing folder.
  EXPECT_THROW(UFile::WriteAllBytes(At("missing/a"), {}), fs::filesystem_error);
}

TEST_F(UFileTest, AnswersMissingFilesWithNeutralValues) {
  // A folder is asked about as well, since it exists on disk but must not count as a file.
  for (const std::string& path : {At("missing"), folder}) {
    EXPECT_FALSE(UFile::Exist(path));
    EXPECT_EQ(UFile::ReadFile(path, FileShare::Read), std::nullopt);
    EXPECT_EQ(UFile::ReadFileStr(path), "");
    EXPECT_EQ(UFile::ReadAllFileLine(path), std::nullopt);
    EXPECT_EQ(UFile::GetFileSize(path), 0);
    EXPECT_EQ(UFile::FileMD5(path), "");
  }
  // None of these may throw. The last one has a target that exists, which must survive because
  // there is nothing to put in its place.
  UFile::DeleteFile(At("missing"));
  UFile::ClearFolder(At("missing"));
  UFile::DeleteDirectory(At("missing"));
  UFile::reNameDirectory(At("missing"), folder);
  EXPECT_TRUE(fs::exists(folder));
}

TEST_F(UFileTest, CopiesAndMovesFiles) {
  Make("a", "new");
  Make("b", "old");
  // Both overloads refuse to replace a file unless told to, and "b" must keep its old text after
  // both refusals.
  EXPECT_ANY_THROW(UFile::CopyFile(At("a"), At("b"), false));
  try {
    UFile::CopyFile(At("a"), At("b"), false, FileShare::Read);
    FAIL();
  } catch (const FileError& failure) {
    EXPECT_EQ(failure.what(), "file exist at " + At("b"));
  }
  EXPECT_EQ(Text("b"), "old");
  UFile::CopyFile(At("a"), At("b"), true, FileShare::Read);
  EXPECT_EQ(Text("b"), "new");

  // ReFileName passes over a missing source in silence, while MoveFile and CopyFile throw. In each
  // case the target must not be removed before the source is known to exist.
  UFile::ReFileName(At("missing"), At("b"));
  EXPECT_EQ(Text("b"), "new");
  EXPECT_THROW(UFile::MoveFile(At("missing"), At("b")), FileNotFound);
  EXPECT_THROW(UFile::CopyFile(At("missing"), At("b"), true), FileNotFound);
  UFile::MoveFile(At("b"), At("folder/c"));
  EXPECT_EQ(Text("folder/c"), "new");
  EXPECT_FALSE(UFile::Exist(At("b")));
}

TEST_F(UFileTest, KeepsWhatIsMovedOrCopiedOntoItself) {
  Make("d/a", "kept");
  // Source and target are the same file here, so clearing the target first would destroy the only
  // copy.
  UFile::MoveFile(At("d/a"), At("d/a"));
  UFile::ReFileName(At("d/a"), At("d/a"));
  UFile::CopyFile(At("d/a"), At("d/a"), true, FileShare::Read);
  UFile::reNameDirectory(At("d"), At("d"));
  // The target is the parent of the source. Replacing it would delete "d" along with it, so the
  // call has to fail before it removes anything.
  EXPECT_THROW(UFile::reNameDirectory(At("d"), folder), engine::Error);
  EXPECT_EQ(Text("d/a"), "kept");
}

TEST_F(UFileTest, HandlesWholeFolders) {
  Make("s/s/one.txt");  // the folder's own name comes again below it
  Make("s/two.bin");
  Make("s/noending");
  UFile::CopyDirectory(At("s"), At("copy"));
  EXPECT_TRUE(UFile::Exist(At("copy/s/one.txt")));
  EXPECT_TRUE(UFile::Exist(At("copy/noending")));

  Make("t/old");
  // An existing target is replaced and not merged, hence "old" is gone.
  UFile::reNameDirectory(At("copy"), At("t"));
  EXPECT_FALSE(UFile::Exist(At("t/old")));
  EXPECT_TRUE(UFile::Exist(At("t/two.bin")));
  UFile::reNameDirectory(fs::relative(At("t")), fs::relative(At("moved")));
  UFile::reNameDirectory(At("moved"), At("t"));
  EXPECT_TRUE(UFile::Exist(At("t/two.bin")));
  EXPECT_THROW(UFile::reNameDirectory(At("t"), At("missing/t")), engine::Error);

  // The first call looks only at the top level, where no .txt file lies. The second goes down and
  // matches "one.txt", since each question mark stands for one character.
  UFile::DeleteDirctory(At("s"), "*.txt", SearchOption::TopDirectoryOnly);
  EXPECT_TRUE(UFile::Exist(At("s/s/one.txt")));
  UFile::DeleteDirctory(At("s"), "???.txt", SearchOption::AllDirectories);
  EXPECT_FALSE(UFile::Exist(At("s/s/one.txt")));
  EXPECT_TRUE(UFile::Exist(At("s/two.bin")));

  UFile::ClearFolder(At("s"));
  // is_empty would throw if the folder itself had been removed, so this also shows that only its
  // content went.
  EXPECT_TRUE(fs::is_empty(At("s")));
}

TEST_F(UFileTest, ListsFilesAtAllDepths) {
  Make("a", "123");
  Make("b/c");
  Make("b/.svn/d/e");
  // The given list is merged with what is found: "a" appears once though both have it, "z" stays
  // though no such file exists, and the result is sorted. Files below .svn are left out here, but
  // the overload that takes a map includes them.
  EXPECT_EQ(UFile::GetAllSubFiles(folder, std::vector<std::string>{"z", At("a")}),
            (std::vector<std::string>{At("a"), At("b/c"), "z"}));
  std::map<std::string, int64_t> sizes{{At("a"), 3}, {At("b/c"), 1}, {At("b/.svn/d/e"), 1}};
  EXPECT_EQ(UFile::GetAllSubFiles(folder, std::map<std::string, int64_t>{}), sizes);
  // The map already holds the paths that will be found, and a path met twice is an error in this
  // overload.
  EXPECT_THROW(UFile::GetAllSubFiles(folder, sizes), std::invalid_argument);
}

TEST_F(UFileTest, ReadsPackageFilesAndSaysSo) {
  std::string log;
  // The sink refers to the local variable log, so it has to be taken off again before the test
  // ends.
  engine::Log::setSink([&](const engine::Log::Line& line) { log += line.text + "\n"; });
  Make("a", "packed");
  EXPECT_EQ(UFile::GetTextForStreamingAssets(At("a")), engine::toBytes("packed"));
  EXPECT_EQ(UFile::GetTextForStreamingAssets(At("b")), std::nullopt);
  engine::Log::setSink(nullptr);
  EXPECT_EQ(log, "File content :  packed\nerror while reading files : " + At("b") + "\n");
}
