/*
 * Reads, saves and deletes battle records by file name. Each name is first joined to its folder by
 * a helper that gives an empty path for a refused name. Ordinary records go through the plain file
 * calls, while guide records have their own folder and are read from the streaming assets.
 */
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/ufile.h"
#include "engine/base/file.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The path of a record in its folder. Names come from outside: one that leads out of the folder is
// logged, and gives an empty path.
std::string PathIn(const std::string& folder, const std::string& fileName) {
  std::string path;
  // The path is assigned only if pathInside returns, so it stays empty when the name is refused.
  engine::guarded("Battle record", [&] { path = engine::pathInside(folder, fileName); });
  return path;
}

std::string RecordPath(const std::string& fileName) {
  return PathIn(GameDefine::BattleRecordPath(), fileName);
}

}  // namespace

std::optional<Bytes> GameUtility::ReadBattleRecord(const std::string& fileName) {
  LUA_STATIC(GameUtility, ReadBattleRecord, fileName);
  // FileShare::None asks that nobody else has the file open during the read.
  return UFile::ReadFile(RecordPath(fileName), FileShare::None);
}

std::optional<Bytes> GameUtility::ReadGuideBattleRecord(const std::string& fileName) {
  LUA_STATIC(GameUtility, ReadGuideBattleRecord, fileName);
  std::string path = PathIn(GameDefine::GuideBattleRecordPath(), fileName);
  // A refused name gives nullopt without a read being tried.
  return path.empty() ? std::nullopt : UFile::GetTextForStreamingAssets(path);
}

void GameUtility::SaveBattleRecord(const std::string& fileName, const Bytes& bytes) {
  LUA_STATIC(GameUtility, SaveBattleRecord, fileName, bytes);
  std::string path = RecordPath(fileName);
  // For a refused name nothing is written, and the caller isn't told: the log is the only trace.
  if (!path.empty()) UFile::CreateFile(path, bytes);
}

void GameUtility::DeleBattleRecord(const std::string& fileName) {
  LUA_STATIC(GameUtility, DeleBattleRecord, fileName);
  UFile::ClearFolder(RecordPath(fileName));
}

void GameUtility::ClearAllBattleRecord() {
  LUA_STATIC(GameUtility, ClearAllBattleRecord);
  UFile::ClearFolder(GameDefine::BattleRecordPath());
}

}  // namespace client
