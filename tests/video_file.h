#pragma once
#include <string>

// How every MP4 video begins, which is all that anyone here reads of one.
inline const std::string beginOfVideo = std::string("\0\0\0\x20", 4) + "ftypisom";
