#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// A character that somebody remembers: its target, attacker, companion. Characters are pooled, so the same
// object may be another one later; this reads as none from then on.
class ChaLife {
 public:
  ChaLife() = default;
  ChaLife(engine::None) {}
  ChaLife(const Ref<ChaState>& character);

  operator Ref<ChaState>() const;
  explicit operator bool() const { return static_cast<bool>(Ref<ChaState>(*this)); }
  Ref<ChaState> operator->() const { return *this; }
  // For lists of them: which life it was.
  int ChaId() const { return chaId_; }

 private:
  Weak<ChaState> character_;
  int chaId_ = 0;
};

}  // namespace client::Vorn::ShootingGame

// The rules read and write it as the character.
template <>
struct client::lua::TypeOf<client::Vorn::ShootingGame::ChaLife>
    : client::lua::ReferenceType<client::Vorn::ShootingGame::ChaLife,
                                 client::Vorn::ShootingGame::ChaState> {};
