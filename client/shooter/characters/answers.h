#pragma once
#include <memory>
#include <vector>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Callbacks of those who wait for something that another one does. Each is answered once: when it
// is done, or when nothing more can come of it, since the doer has gone.
class Answers {
 public:
  using Answer = Delegate<void()>;

  // Adds a callback, and answers what the doer calls when it is done.
  Answer Await(const Answer& answer);
  // Takes all callbacks that are still open, when the doer goes.
  std::vector<Answer> TakeAll();

 private:
  std::vector<std::shared_ptr<Answer>> open_;
};

}  // namespace client::Vorn::ShootingGame
