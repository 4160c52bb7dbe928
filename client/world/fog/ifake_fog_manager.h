#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// Where changes of the fog go. Positions are those of the server's grid; `permanents` is false for
// fog that comes back.
using UpdateFogHandler =
    Delegate<void(std::vector<engine::Vec2i> fogPoses, bool isFog, bool permanents)>;

// Lifts fog on the client's own account, beside what the server says.
class IFakeFogManager : public Object {
 public:
  explicit IFakeFogManager(UpdateFogHandler hander);

  // Whether this manager holds a point open for a while.
  virtual bool CheckFogInTempUnCover(int x, int y) const = 0;
  // All points that this manager holds open.
  virtual std::vector<engine::Vec2i> TempUnCover() const = 0;
  virtual void CommitFogListToRender(std::vector<engine::Vec2i> fogDta, bool isFog,
                                     bool permanents);
  // To be called when the fog manager has changed a point for good.
  virtual void FogDataUpdate(int x, int y, bool isFog, bool permanent) = 0;
  virtual void Destory() = 0;
  BOOST_DESCRIBE_CLASS(IFakeFogManager, (Object), (), (updateHander), ())

 protected:
  UpdateFogHandler updateHander;
};

}  // namespace client
