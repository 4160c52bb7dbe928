#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// What the rules tell of an item.
class ShootItem : public Object {
 public:
  int id = 0;
  std::string model;
  int type = 0;  // kind of the item: 1 heals, and is taken only by hurt heroes
  int buffId = 0;
  std::string itemAudio;
  int getEffect = 0;
  int paras = 0;
  float scale = 0;
  BOOST_DESCRIBE_CLASS(ShootItem, (Object),
                       (id, model, type, buffId, itemAudio, getEffect, paras, scale), (), ())
};

}  // namespace client::Vorn::ShootingGame
