#pragma once
#include "client/core/object.h"

namespace client::Vorn::Anim {

class IRelease {
 public:
  virtual ~IRelease() = default;
  virtual void Release() = 0;
};

// A command that waits in the queue of AnimQueueManager. Each kind is pooled.
class LActionNode : public Object, public IRelease {
 public:
  virtual void Excute() = 0;
  void Release() override;  // back to its pool
  virtual void CallBack();
  // Whether what it has begun is over.
  virtual bool CouldAsyncRelsase() const;
  virtual void UpdateReleseState(bool state);

  Ref<LActionNode> Pre() const;
  Ref<LActionNode> Next() const;
  bool HavePre() const;
  bool HaveNext() const;

  int uid = 0;               // of the model
  bool Interrupted = false;  // it is passed over when its turn comes
  float StartTime = 0;       // seconds since the level was loaded
  BOOST_DESCRIBE_CLASS(LActionNode, (Object), (uid, Interrupted, StartTime), (), ())

 private:
  friend class AnimQueueManager;
  // The queue keeps its nodes in a table of its own.
  LActionNode* pre_ = nullptr;
  LActionNode* next_ = nullptr;
};

}  // namespace client::Vorn::Anim
