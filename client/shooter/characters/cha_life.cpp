/*
 * Remembers a pooled character weakly along with its id, and yields it only while the id still
 * matches.
 */
#include "client/shooter/characters/cha_life.h"

#include "client/shooter/characters/cha_state.h"

namespace client::Vorn::ShootingGame {

ChaLife::ChaLife(const Ref<ChaState>& character)
    : character_(character), chaId_(character ? character->chaId : 0) {}

ChaLife::operator Ref<ChaState>() const {
  Ref<ChaState> character = character_.lock();
  // An id of 0 stands for nobody.
  return character && chaId_ != 0 && character->chaId == chaId_ ? character : none;
}

}  // namespace client::Vorn::ShootingGame
