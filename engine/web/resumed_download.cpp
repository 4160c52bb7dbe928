/*
 * Downloads by appending to a file, whose size tells where to go on. The loop in run makes one
 * request after another through attempt, and the End it gets back decides whether to finish, ask
 * again, wait first or throw. Within an attempt, one callback judges the headers and another
 * writes the pieces. Both leave their findings in flags and two texts, where a problem is final
 * and a loss may be retried; these are weighed in a fixed order once the transfer is over.
 */
#include "engine/web/resumed_download.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <system_error>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/file.h"
#include "engine/web/http.h"
#include "engine/web/retries.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Whether a server has sent hardly anything since a moment, on average.
bool crawls(int64_t bytes, std::chrono::steady_clock::time_point since, int stallSeconds) {
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - since;
  // With stallSeconds at 30, nothing crawls in the first 30 seconds; after 45 seconds, fewer than
  // 45000 bytes do.
  return stallSeconds > 0 && passed.count() >= stallSeconds &&
         static_cast<double>(bytes) < HttpTransfer::slowest * passed.count();
}

}  // namespace

bool ResumedDownload::run() {
  bool anew = false;
  Retries retries;
  while (true) {
    switch (attempt()) {
      case End::Whole: return true;
      case End::Cancelled: return false;
      case End::Early:
        if (!persists) throw Error(loss_);
        retries.restart();
        break;
      case End::Elsewhere:
        // The file was emptied, so one fresh start is granted; a second such answer in the same
        // run throws.
        if (std::exchange(anew, true))
          throw Error("The server sends other parts than it is asked for");
        break;
      case End::Lost:
        // A false from wait can also come from cancelling, so that is asked before the loss is
        // thrown.
        if (persists && retries.wait(cancelled)) break;
        if (cancelled && cancelled()) return false;
        throw Error(loss_);
    }
  }
}

ResumedDownload::End ResumedDownload::attempt() {
  // Append mode creates a missing file, keeps an old beginning, and writes at the current end even
  // after the file is cut to 0 below.
  std::unique_ptr<std::FILE, decltype(&std::fclose)> out(std::fopen(file.c_str(), "ab"),
                                                         &std::fclose);
  if (!out) throw Error("Can't write " + file);
  // The file has no buffer, so that every counted byte is on disk.
  std::setvbuf(out.get(), nullptr, _IONBF, 0);
  const auto before = static_cast<int64_t>(fs::file_size(file));
  done = before;
  const auto begun = std::chrono::steady_clock::now();
  bool elsewhere = false, whole = false, anew = false, isOver = false;
  std::string problem;
  loss_.clear();
  status = 0;
  HttpTransfer transfer;
  transfer.url = url;
  transfer.from = before;
  transfer.stallSeconds = stallSeconds;
  transfer.cancelled = cancelled;
  transfer.began = [&](const HttpAnswer& answer) {
    status = answer.status;
    // The server can't send the rest when the file here is longer than its own.
    elsewhere = answer.status == 206 ? answer.from != before : answer.status == 416 && before > 0;
    // A file of 200 bytes that gets a 416 with a total of 200 is complete. Both flags are then
    // set, so whole must be tested before elsewhere, which empties the file.
    whole = answer.status == 416 && answer.total == before;
    if (elsewhere || whole) return false;
    // A 503 becomes a loss and may be retried, a 404 becomes a problem and throws.
    if (answer.status >= 400) {
      (answer.status >= 500 ? loss_ : problem) = "HTTP status " + std::to_string(answer.status);
      return false;
    }
    anew = answer.status != 206;  // the server sends the whole file from its beginning
    if (anew && answer.length >= 0 && answer.length < before) {
      // A shorter file can't be the one that was begun.
      loss_ = "The network answers with something else";
      return false;
    }
    // With 100 bytes here, a 206 that states a length of 100 but no total gives 200. A whole file
    // of 300 sent anew gives 300, and no stated size gives 0.
    total = std::max(answer.total, answer.length < 0 ? 0 : (anew ? 0 : before) + answer.length);
    if (!hasRoom(file, total - before)) problem = "There is no room on the disk";
    return problem.empty();
  };
  transfer.receive = [&](std::string_view piece) {
    if (cancelled && cancelled()) return false;  // another download may write to the file already
    // The old beginning is dropped only when the first piece has proved not to be a web page, so a
    // login page costs nothing.
    if (std::exchange(anew, false)) {
      if (isWebPage(piece)) {
        loss_ = "The network answers with a web page";
        return false;
      }
      std::error_code failure;
      fs::resize_file(file, 0, failure);
      if (failure) problem = failure.message();
      done = 0;
    }
    if (const int64_t end = length ? length() : 0; end > 0) {
      isOver = done + static_cast<int64_t>(piece.size()) >= end;
      // With an end of 1000 and 900 bytes done, a piece of 300 is cut to 100, and the transfer
      // stops after it.
      if (isOver) piece = piece.substr(0, static_cast<size_t>(std::max<int64_t>(end - done, 0)));
    }
    if (!hasRoom(file)) problem = "There is no room on the disk";
    if (problem.empty() && std::fwrite(piece.data(), 1, piece.size(), out.get()) != piece.size()) {
      problem = "Can't write " + file + ": " + std::generic_category().message(errno);
    }
    if (problem.empty()) done += static_cast<int64_t>(piece.size());
    return problem.empty() && !isOver;
  };
  std::optional<std::string> failure = transfer.run();
  // Comes before anything that changes the file, since another download may own it by now.
  if (cancelled && cancelled()) return End::Cancelled;
  if (whole) {
    total = before;
    return End::Whole;
  }
  if (elsewhere) {
    fs::resize_file(file, 0);
    return End::Elsewhere;
  }
  if (!problem.empty()) throw Error(problem);
  if (!loss_.empty()) return End::Lost;
  // Asked before failure, because stopping at the known end makes the transfer report one.
  if (isOver) return End::Whole;
  // An unknown total is 0, so then a transfer without failure is enough.
  if (!failure && done >= total) return End::Whole;
  loss_ = failure.value_or("The server sent too little");
  // Bytes that came too slowly count as a loss, so that run waits before it asks such a server
  // again.
  return done > before && !crawls(done - before, begun, stallSeconds) ? End::Early : End::Lost;
}

}  // namespace engine
