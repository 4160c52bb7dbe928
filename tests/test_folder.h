#pragma once
#include <unistd.h>

#include <filesystem>
#include <string>

// For tests that touch files: a folder of their own, empty at first. As the first base of a test class
// it outlives the engine, which writes once more at its end.
class TestFolder {
 protected:
  TestFolder() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
  }
  ~TestFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }

  const std::string folder =
      std::filesystem::temp_directory_path() / ("client_test_" + std::to_string(getpid()));
};
