#pragma once
#include "client/core/object.h"

namespace client::Vorn::Anim {

class IRelease {
 public:
  virtual ~IRelease() = default;
  virtual void Release() = 0;
};

// A command that waits in the queue of AnimQueueManager. Commands of each kind have a pool.
class LActionNode : public Object, public IRelease {
 public:
  virtual void Excute() = 0;
  void Release() override;  // puts the command back into its pool
  virtual void CallBack();
  // Whether everything that the command has begun is over.
  virtual bool CouldAsyncRelsase() const;
  virtual void UpdateReleseState(bool state);

  Ref<LActionNode> Pre() const;
  Ref<LActionNode> Next() const;
  bool HavePre() const;
  bool HaveNext() const;

  int uid = 0;  // the model that the command is for
  // Whether the command was interrupted, and is passed over when its turn comes.
  bool Interrupted = false;
  float StartTime = 0;  // seconds from the level's start to that of the command
  BOOST_DESCRIBE_CLASS(LActionNode, (Object), (uid, Interrupted, StartTime), (), ())

 private:
  friend class AnimQueueManager;
  // The neighbours in the queue. They are held by the queue's own table.
  LActionNode* pre_ = nullptr;
  LActionNode* next_ = nullptr;
};

}  // namespace client::Vorn::Anim
