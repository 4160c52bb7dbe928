/*
 * Reads, writes and deletes battle records as files named by the caller. Ordinary records share
 * one path helper, while guide records build their path themselves and are read from the streaming
 * assets. No state is kept here, so each call works directly on the files.
 */
#include "client/core/game_utility.h"
#include "client/core/ufile.h"
#include "client/shell/game_define.h"
#include "engine/file.h"

namespace client {
namespace {

std::string RecordPath(const std::string& fileName) {
  return engine::pathInside(GameDefine::BattleRecordPath(), fileName);
}

}  // namespace

std::optional<Bytes> GameUtility::ReadBattleRecord(const std::string& fileName) {
  LUA_STATIC(GameUtility, ReadBattleRecord, fileName);
  // The read asks for the file unshared, through FileShare::None.
  return UFile::ReadFile(RecordPath(fileName), FileShare::None);
}

std::optional<Bytes> GameUtility::ReadGuideBattleRecord(const std::string& fileName) {
  LUA_STATIC(GameUtility, ReadGuideBattleRecord, fileName);
  // Nothing is put between the folder and the name, so the separator has to be part of one of
  // them.
  return UFile::GetTextForStreamingAssets(GameDefine::GuideBattleRecordPath() + fileName);
}

void GameUtility::SaveBattleRecord(const std::string& fileName, const Bytes& bytes) {
  LUA_STATIC(GameUtility, SaveBattleRecord, fileName, bytes);
  UFile::CreateFile(RecordPath(fileName), bytes);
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
