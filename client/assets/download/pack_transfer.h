#pragma once
#include <mutex>

#include "client/assets/download/web_request_base.h"

namespace client::Vorn::Download {

// The files of all versions in one list, the oldest version first.
std::vector<Ref<Res::Patch::PatchElement>> AllOf(const ElementsByVersion& elements);

// What all transfers of packs share. There is one pack for each resource version; this knows which
// have come, and unpacks them, the oldest first. While it runs, the main thread looks at the
// counters, and at the results once it is done.
class PackTransfer : public WebRequestBase {
 public:
  PackTransfer(const std::string& url, const std::string& savePath);

  bool IsDone() override;
  bool HasError() override;
  void ReportError() override;
  std::string Failure() override;
  ElementsByVersion GetSucceedElements();
  ElementsByVersion GetFailedElements();
  virtual ElementsByVersion GetAllElements();  // files of packs whose download hasn't started yet

  const std::string SavePath;
  std::atomic<bool> Unpacked = false;  // all files lie in the download folder, and are intact
  BOOST_DESCRIBE_CLASS(PackTransfer, (WebRequestBase), (SavePath), (), ())

 protected:
  virtual std::string PackFile(int32_t version) const = 0;
  virtual bool IsOver() const = 0;  // the transfer was stopped, so nothing is unpacked any more

  void Begin();
  std::string AddressOf(int32_t version) const;
  // Unpacks all packs on a worker thread. Then the new files take the places of the old ones, and
  // the packs are deleted.
  void UnpackAll();
  virtual void FinishUnpacking(const ElementsByVersion& failed);
  // This lock is held while packs are written or unpacked: a transfer that was stopped may still be
  // at its last piece.
  static inline std::mutex packs_;

  std::atomic<bool> isDone_ = false, hasError_ = false;
  ElementsByVersion elements_;  // files of all packs, from the start on
  std::mutex lock_;             // guards the fields of the transfer below
  ElementsByVersion succeedElements_, failedElements_, downloadingElements_;
  std::string failure_;

 private:
  bool Unpack(int32_t version, const std::vector<Ref<Res::Patch::PatchElement>>& elements);
};

}  // namespace client::Vorn::Download
