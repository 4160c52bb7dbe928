/*
 * Keeps each callback in a slot shared with the doer's answer, so whichever of the two takes it
 * first leaves it empty.
 */
#include "client/shooter/characters/answers.h"

namespace client::Vorn::ShootingGame {

Answers::Answer Answers::Await(const Answer& answer) {
  // Forget callbacks that were answered.
  std::erase_if(open_, [](const auto& one) { return !*one; });
  auto own = std::make_shared<Answer>(answer);
  open_.push_back(own);
  // Emptied before the call, in case the callback leads back here.
  return [own] { std::exchange(*own, {})(); };
}

std::vector<Answers::Answer> Answers::TakeAll() {
  std::vector<Answer> all;
  for (const auto& one : std::exchange(open_, {})) all.push_back(std::exchange(*one, {}));
  return all;
}

}  // namespace client::Vorn::ShootingGame
