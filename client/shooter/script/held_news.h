#pragma once

namespace client::Vorn::ShootingGame {

// What the rules are to show while one lives is told at its end: they may answer by a change of their own.
class HeldNews {
 public:
  HeldNews();
  ~HeldNews();
  HeldNews(const HeldNews&) = delete;
};

}  // namespace client::Vorn::ShootingGame
