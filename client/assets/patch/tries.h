#pragma once
#include <string>

#include "client/core/uplayer_prefs.h"

namespace client::Vorn::Res::Patch {

// Counts how often in a row something was begun that never came to its end, since the client
// crashed, hung or was killed on the way. Whoever begins something else counts anew.
class Tries {
 public:
  explicit Tries(const std::string& key) : key_(key), subjectKey_(key + "Of") {}

  void Begin(const std::string& subject = "") const {
    const int before = Count(subject);
    if (UPlayerPrefs::GetString(subjectKey_) != subject) {
      UPlayerPrefs::SetString(subjectKey_, subject);
    }
    UPlayerPrefs::SetInt(key_, before + 1);
  }
  void End() const {
    if (UPlayerPrefs::GetInt(key_) != 0) UPlayerPrefs::SetInt(key_, 0);
  }
  // For what is still under way: if it ends now, it hasn't failed.
  void TakeBack() const {
    if (const int count = UPlayerPrefs::GetInt(key_); count > 0) {
      UPlayerPrefs::SetInt(key_, count - 1);
    }
  }
  bool AreSpent(const std::string& subject = "") const { return Count(subject) >= most; }

 private:
  static constexpr int most = 2;

  int Count(const std::string& subject) const {
    return UPlayerPrefs::GetString(subjectKey_) == subject ? UPlayerPrefs::GetInt(key_) : 0;
  }

  const std::string key_, subjectKey_;
};

}  // namespace client::Vorn::Res::Patch
