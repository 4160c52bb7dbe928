#pragma once
#include <atomic>
#include <iosfwd>
#include <optional>
#include <string>

#include "client/assets/unzip_callback.h"

namespace client {

// Compressed buffers and zip archives. Safe on any thread.
class Compression {
 public:
  enum Algorithm : int { GZIP = 0, LZMA = 1, ZLIB = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(Algorithm, GZIP, LZMA, ZLIB)

  // Compress and uncompress whole buffers, or a part of them. Damaged data throws; with an unknown
  // algorithm the buffer comes back as it is.
  static Bytes Compress(const Bytes& buffer, std::optional<Algorithm> algorithm = GZIP);
  static Bytes Compress(const Bytes& buffer, int index, int length,
                        std::optional<Algorithm> algorithm = GZIP);
  static Bytes Uncompress(const Bytes& buffer, std::optional<Algorithm> algorithm = GZIP);
  static Bytes Uncompress(const Bytes& buffer, int index, int length,
                          std::optional<Algorithm> algorithm = GZIP);

  // Extracts a zip archive into a folder. Files written before a failure or a stop remain. An entry
  // that would lie outside the folder throws.
  static bool UnzipFile(const std::string& filePathName, const std::string& outputPath,
                        const std::atomic<bool>& stopNow, const std::string& password = "",
                        const Ref<UnzipCallback>& unzipCallback = none);
  static bool UnzipFile(const Bytes& fileBytes, const std::string& outputPath,
                        const std::atomic<bool>& stopNow, const std::string& password = "",
                        const Ref<UnzipCallback>& unzipCallback = none);
  static bool UnzipFile(std::istream& inputStream, const std::string& outputPath,
                        const std::atomic<bool>& stopNow, const std::string& password = "",
                        const Ref<UnzipCallback>& unzipCallback = none);
  static bool UnzipFile(const Bytes& bytes, const std::string& outputPath,
                        const std::string& password, const Ref<UnzipCallback>& cb);

  // The content of a zip archive's first file, or nothing. A file beyond 32 MB has to be extracted
  // to disk instead.
  static std::optional<Bytes> UnzipBytes(const std::optional<Bytes>& inBytes,
                                         const std::string& password, const Ref<UnzipCallback>& cb);
  BOOST_DESCRIBE_CLASS(Compression, (), (), (), ())
};

}  // namespace client
