#include "engine/web/resumed_download.h"

#include <cstdio>
#include <filesystem>
#include <memory>
#include <utility>

#include "engine/base/error.h"
#include "engine/web/http.h"

namespace engine {

namespace fs = std::filesystem;

bool ResumedDownload::run() {
  bool anew = false;
  while (true) {
    End end = attempt();
    if (end == End::Whole || end == End::Cancelled) return end == End::Whole;
    if (end == End::Early) continue;
    if (std::exchange(anew, true)) throw Error("The server sends other parts than it is asked for");
  }
}

ResumedDownload::End ResumedDownload::attempt() {
  std::unique_ptr<std::FILE, decltype(&std::fclose)> out(std::fopen(file.c_str(), "ab"),
                                                         &std::fclose);
  if (!out) throw Error("Can't write " + file);
  std::setvbuf(out.get(), nullptr, _IONBF, 0);  // every byte counted is on disk
  const auto before = static_cast<int64_t>(fs::file_size(file));
  done = before;
  bool elsewhere = false, whole = false;
  std::string problem;
  HttpTransfer transfer;
  transfer.url = url;
  transfer.from = before;
  transfer.stallSeconds = stallSeconds;
  transfer.cancelled = cancelled;
  transfer.began = [&](const HttpAnswer& answer) {
    // The file may also be longer than the server's.
    elsewhere = answer.status == 206 ? answer.from != before : answer.status == 416 && before > 0;
    whole = answer.status == 416 && answer.total == before;
    if (elsewhere || whole) return false;
    if (answer.status >= 400) {
      problem = "HTTP status " + std::to_string(answer.status);
      return false;
    }
    if (answer.status != 206) {  // the file comes from its beginning
      std::error_code failure;
      fs::resize_file(file, 0, failure);
      if (failure) problem = failure.message();
      done = 0;
    }
    total = std::max(answer.total, answer.length < 0 ? 0 : done + answer.length);
    return problem.empty();
  };
  transfer.receive = [&](std::string_view piece) {
    if (cancelled && cancelled()) return false;  // another one may write to the file already
    if (std::fwrite(piece.data(), 1, piece.size(), out.get()) != piece.size()) {
      problem = "Can't write " + file;
      return false;
    }
    done += static_cast<int64_t>(piece.size());
    return true;
  };
  std::optional<std::string> failure = transfer.run();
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
  if (!failure && done >= total) return End::Whole;
  if (done > before) return End::Early;
  throw Error(failure.value_or("The server sent too little"));
}

}  // namespace engine
