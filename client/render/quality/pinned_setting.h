#pragma once

namespace client {

// A setting that the game can lock at a value for a while. Other values that are asked for
// meanwhile wait.
template <class T>
struct PinnedSetting {
  T wanted;                     // what was last asked for
  void (*apply)(T) = [](T) {};  // hands the value to whoever uses it
  T current = wanted;
  bool pinned = false;

  void Set(T value) {
    wanted = value;
    // A value is applied even if unchanged, since its user may be new.
    Change(pinned ? current : value);
  }
  void Lock(T value) {
    pinned = true;
    Change(value);
  }
  void CancelLock() {
    pinned = false;
    Change(wanted);
  }
  void Change(T value) {
    current = value;
    apply(value);
  }
};

}  // namespace client
