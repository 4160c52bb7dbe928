#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// A character that somebody remembers: a target, an attacker, a companion. Characters are pooled,
// so the same object may be another one later; this reads as none from then on.
class ChaLife {
 public:
  ChaLife() = default;
  ChaLife(engine::None) {}
  ChaLife(const Ref<ChaState>& character);

  operator Ref<ChaState>() const;
  explicit operator bool() const { return static_cast<bool>(Ref<ChaState>(*this)); }
  Ref<ChaState> operator->() const { return *this; }
  // The id of the remembered life, so that lists can compare it.
  int ChaId() const { return chaId_; }

 private:
  Weak<ChaState> character_;
  int chaId_ = 0;
};

}  // namespace client::Vorn::ShootingGame

// The rules read and write a remembered character like any other.
template <>
struct client::lua::TypeOf<client::Vorn::ShootingGame::ChaLife>
    : client::lua::ReferenceType<client::Vorn::ShootingGame::ChaLife,
                                 client::Vorn::ShootingGame::ChaState> {};
