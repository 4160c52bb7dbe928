/*
 * Supplies defaults for the extraction's hooks: no entry is left out, and nothing else is done.
 */
#include "client/assets/unzip_callback.h"

namespace client {

bool UnzipCallback::OnPreUnzip(const ZipEntry& entry) {
  LUA_METHOD(OnPreUnzip, entry);
  return true;
}

void UnzipCallback::OnPostUnzip(const ZipEntry& entry) { LUA_METHOD(OnPostUnzip, entry); }

void UnzipCallback::OnFinished(bool result) { LUA_METHOD(OnFinished, result); }

}  // namespace client
