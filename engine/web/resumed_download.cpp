#include "engine/web/resumed_download.h"

#include <cstdio>
#include <filesystem>
#include <memory>

#include "engine/base/error.h"
#include "engine/web/http.h"

namespace engine {

namespace fs = std::filesystem;

bool ResumedDownload::run() {
  while (true) {
    End end = attempt();
    if (end != End::Early) return end == End::Whole;
  }
}

ResumedDownload::End ResumedDownload::attempt() {
  std::unique_ptr<std::FILE, decltype(&std::fclose)> out(std::fopen(file.c_str(), "ab"),
                                                         &std::fclose);
  if (!out) throw Error("Can't write " + file);
  std::setvbuf(out.get(), nullptr, _IONBF, 0);  // every byte counted is on disk
  const auto before = static_cast<int64_t>(fs::file_size(file));
  done = before;
  bool refused = false, whole = false;
  std::string problem;
  HttpTransfer transfer;
  transfer.url = url;
  transfer.from = before;
  transfer.stallSeconds = stallSeconds;
  transfer.cancelled = cancelled;
  transfer.began = [&](const HttpAnswer& answer) {
    refused = answer.status == 416 && before > 0;
    whole = answer.status == 416 && answer.total == before;
    if (refused || whole) return false;
    if (answer.status >= 400) {
      problem = "HTTP status " + std::to_string(answer.status);
      return false;
    }
    bool rest = answer.status == 206 && answer.from == before;
    if (!rest) {  // the file comes from its beginning
      std::error_code failure;
      fs::resize_file(file, 0, failure);
      if (failure) problem = failure.message();
      done = 0;
    }
    total = std::max(answer.total, answer.length < 0 ? 0 : done + answer.length);
    return problem.empty();
  };
  transfer.receive = [&](std::string_view piece) {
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
  if (refused) {  // it is longer than the server's
    fs::resize_file(file, 0);
    return End::Early;
  }
  if (!problem.empty()) throw Error(problem);
  if (!failure && done >= total) return End::Whole;
  if (done > before) return End::Early;
  throw Error(failure.value_or("The server sent too little"));
}

}  // namespace engine
