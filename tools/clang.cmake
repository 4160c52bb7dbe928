# The clang that tools/build installs: where the release's own is too old, that has a number.
find_program(CMAKE_CXX_COMPILER NAMES clang++-16 clang++ REQUIRED)
