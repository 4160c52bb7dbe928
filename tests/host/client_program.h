#pragma once
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "tests/test_folder.h"

namespace fs = std::filesystem;

struct Outcome {
  int code;
  std::string text;
};

// Runs the client program as a user does.
inline Outcome Client(const std::string& options) {
  std::string command = CLIENT_PROGRAM;
  command += " " + options + " 2>&1";
  FILE* pipe = popen(command.c_str(), "r");
  Outcome outcome{};
  std::array<char, 4096> part;
  while (size_t count = fread(part.data(), 1, part.size(), pipe)) {
    outcome.text.append(part.data(), count);
  }
  outcome.code = WEXITSTATUS(pclose(pipe));
  return outcome;
}

// A copy of the sample content, to be broken. Its device has seen the opening video.
struct ClientProgram : TestFolder, testing::Test {
  ClientProgram() {
    fs::copy("content", content, fs::copy_options::recursive);
    fs::remove_all(content / "saved");
    fs::create_directory(content / "saved");
    Write("saved/prefs.json", R"({"CGVideoShow": 1})");
  }

  void Write(const std::string& file, const std::string& text) {
    std::ofstream(content / file) << text;
  }
  Outcome Run(const std::string& options = "--frames 5 --step 0.1") {
    return Client("--content " + content.string() + " " + options);
  }

  const fs::path content = folder;
};
