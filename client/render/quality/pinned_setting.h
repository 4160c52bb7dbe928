#pragma once

namespace client {

// A setting that the game can pin for a while. What is asked for meanwhile waits.
template <class T>
struct PinnedSetting {
  T wanted;                     // at the last request
  void (*apply)(T) = [](T) {};  // hands it to whoever goes by it
  T current = wanted;
  bool pinned = false;

  void Set(T value) {
    wanted = value;
    Change(pinned ? current : value);  // whoever goes by it may have been made anew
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
