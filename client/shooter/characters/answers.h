#pragma once
#include <memory>
#include <vector>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Those who wait for something that another one does. Each is answered once: when it is done, or when nothing more
// can come of it, since the doer has gone.
class Answers {
 public:
  using Answer = Delegate<void()>;

  // The call that tells that it is done.
  Answer Await(const Answer& answer);
  // All that are still open, for who has gone.
  std::vector<Answer> TakeAll();

 private:
  std::vector<std::shared_ptr<Answer>> open_;
};

}  // namespace client::Vorn::ShootingGame
