/*
 * Packs and unpacks buffers as gzip, zlib or LZMA, and reads zip archives from a file, a buffer or
 * a stream. The public buffer methods pick a helper by algorithm; those that take a range cut it
 * out with `Part` first. The `UnzipFile` overloads lead to `Extract`, which walks an `Archive`
 * entry by entry and writes to disk, while `UnzipBytes` gathers the first file in memory. Damaged
 * buffers are reported by exceptions, failed extraction mostly by a logged error and the answer
 * false, which `Finish` also tells the callback.
 */
#include "client/assets/compression.h"

#include <lzma.h>
#include <zip.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>

#include "client/core/logger.h"
#include "engine/base/file.h"
#include "engine/base/log.h"

namespace client {
namespace {

// Unpacked buffers grow by this much at a time, and zip entries are read in pieces of at most this
// size, so it also sets how often a stop request and the room on disk are checked.
constexpr size_t step = 64 * 1024;
// Bytes of the largest file that is unpacked in memory, where lists of files are. These have a few
// megabytes.
constexpr size_t largestInMemory = 32 << 20;

// Copies a range out of a buffer. For 10 bytes, index 4 with length 6 is the longest range that
// fits; length 7 would end at 11 and throws. Length 0 at index 10 gives an empty result.
Bytes Part(const Bytes& buffer, int index, int length) {
  if (index < 0) throw std::out_of_range("index: ArgumentOutOfRange_NeedNonNegNum");
  if (length < 0) throw std::out_of_range("length: ArgumentOutOfRange_NeedNonNegNum");
  // The sum is formed in 64 bits, since two large `int` values would overflow and could slip past
  // the test.
  if (int64_t{index} + length > static_cast<int64_t>(buffer.size())) {
    throw std::out_of_range("Argument_InvalidOffLen");
  }
  return Bytes(buffer.begin() + index, buffer.begin() + index + length);
}

// zlib data, also behind a gzip header

constexpr int zlibWindow = 15, gzipWindow = 15 + 16;

// The window decides the wrapper as well as the window size: zlib writes its own header for 15 and
// a gzip header when 16 is added to that. `Inflate` has to be given the same value.
Bytes Deflate(const Bytes& in, int window) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, window, 8, Z_DEFAULT_STRATEGY) !=
      Z_OK) {
    throw std::bad_alloc();
  }
  // The bound is asked for after the initialization because it depends on the chosen settings.
  // With room for the worst case, a single `Z_FINISH` call can write the whole stream, and the
  // buffer is then cut to the length really used.
  Bytes out(deflateBound(&stream, in.size()));
  stream.next_in = const_cast<uint8_t*>(in.data());
  stream.avail_in = static_cast<uInt>(in.size());
  stream.next_out = out.data();
  stream.avail_out = static_cast<uInt>(out.size());
  deflate(&stream, Z_FINISH);
  out.resize(stream.total_out);
  deflateEnd(&stream);
  return out;
}

// The unpacked length isn't known beforehand, so the output grows step by step until zlib reports
// the end of the stream. Input that breaks off early ends in an exception too: once zlib can't go
// on, it returns something other than `Z_OK`.
Bytes Inflate(const Bytes& in, int window) {
  z_stream stream{};
  if (inflateInit2(&stream, window) != Z_OK) throw std::bad_alloc();
  // Frees zlib's state on each way out, the exceptions included.
  std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
  Bytes out;
  stream.next_in = const_cast<uint8_t*>(in.data());
  stream.avail_in = static_cast<uInt>(in.size());
  while (true) {
    size_t had = out.size();
    out.resize(had + step);
    // Set anew in each round, because growing the vector may have moved its memory.
    stream.next_out = out.data() + had;
    stream.avail_out = step;
    int state = inflate(&stream, Z_NO_FLUSH);
    // Drops the part of the step that zlib left unused, so that the next round appends right
    // behind the real data.
    out.resize(had + step - stream.avail_out);
    if (state == Z_STREAM_END) {
      // A gzip file may hold several streams, one after the other.
      bool more = window == gzipWindow && stream.avail_in > 1 && stream.next_in[0] == 0x1f;
      if (!more) return out;
      // The reset keeps the window setting and the input position, so the next stream is read from
      // where the last one ended and its output is appended.
      inflateReset(&stream);
    } else if (state != Z_OK) {
      throw std::runtime_error("The compressed data is damaged");
    }
  }
}

// LZMA data behind a header: 5 bytes of properties, 8 of the unpacked length

constexpr size_t lzmaHeader = 13;

// Writes the 13 header bytes itself and lets the library append the raw LZMA data. `UnpackLzma`
// reads the same layout.
Bytes PackLzma(const Bytes& in) {
  lzma_options_lzma options;
  lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
  options.ext_flags = 0;  // LZMA data needs no end marker, since the header states the length
  // The encoder gets the length in two halves of 32 bits.
  options.ext_size_low = static_cast<uint32_t>(in.size());
  options.ext_size_high = static_cast<uint32_t>(static_cast<uint64_t>(in.size()) >> 32);
  const lzma_filter filters[] = {{LZMA_FILTER_LZMA1EXT, &options}, {LZMA_VLI_UNKNOWN, nullptr}};

  Bytes out(lzmaHeader + lzma_stream_buffer_bound(in.size()));
  // Packs three settings into one byte. With lc = 3, lp = 0 and pb = 2 this is (2 * 5 + 0) * 9 + 3
  // = 93. The dictionary size and the length follow with their lowest byte first.
  out[0] = static_cast<uint8_t>((options.pb * 5 + options.lp) * 9 + options.lc);
  for (int i = 0; i < 4; ++i) out[1 + i] = static_cast<uint8_t>(options.dict_size >> (8 * i));
  for (int i = 0; i < 8; ++i) {
    out[5 + i] = static_cast<uint8_t>(static_cast<uint64_t>(in.size()) >> (8 * i));
  }
  // Both the place where the encoder starts to write and, after the call, the end of what it
  // wrote. Starting at 13 keeps the header intact.
  size_t end = lzmaHeader;
  if (lzma_raw_buffer_encode(filters, nullptr, in.data(), in.size(), out.data(), &end,
                             out.size()) != LZMA_OK) {
    throw std::runtime_error("The data can't be compressed");
  }
  out.resize(end);
  return out;
}

// Grows the output like `Inflate`, but stops at the first end of a stream. Data that needs more
// memory than the limit throws with the same message as damaged data.
Bytes UnpackLzma(const Bytes& in) {
  constexpr uint64_t mostMemory = 256 << 20;  // since an LZMA header may ask for any amount
  lzma_stream stream = LZMA_STREAM_INIT;
  if (lzma_alone_decoder(&stream, mostMemory) != LZMA_OK) throw std::bad_alloc();
  std::unique_ptr<lzma_stream, decltype(&lzma_end)> end(&stream, &lzma_end);
  Bytes out;
  stream.next_in = in.data();
  stream.avail_in = in.size();
  while (true) {
    size_t had = out.size();
    out.resize(had + step);
    stream.next_out = out.data() + had;
    stream.avail_out = step;
    // `LZMA_FINISH` tells the decoder that no input will follow, as all of it was handed over at
    // the start. Input that is cut short therefore ends in an error instead of an endless wait for
    // more.
    lzma_ret state = lzma_code(&stream, LZMA_FINISH);
    out.resize(had + step - stream.avail_out);
    if (state == LZMA_STREAM_END) return out;
    if (state != LZMA_OK) throw std::runtime_error("The compressed data is damaged");
  }
}

// Zip archives

class Archive {
 public:
  // The zero tells libzip not to free the buffer. It reads from the caller's bytes without a copy,
  // so these must outlive the archive.
  Archive(const Bytes& bytes, const std::string& password) {
    zip_error_t reason;
    zip_error_init(&reason);
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &reason);
    archive_ = source ? zip_open_from_source(source, ZIP_RDONLY, &reason) : nullptr;
    if (!archive_) {
      // An opened archive owns its source; after a failed opening the source still belongs to this
      // code.
      if (source) zip_source_free(source);
      Fail(reason);
    }
    SetPassword(password);
  }
  Archive(const std::string& file, const std::string& password) {
    int code = 0;
    archive_ = zip_open(file.c_str(), ZIP_RDONLY, &code);
    if (!archive_) {
      zip_error_t reason;
      zip_error_init_with_code(&reason, code);
      Fail(reason);
    }
    SetPassword(password);
  }
  // Closes the archive without writing anything back.
  ~Archive() { zip_discard(archive_); }
  Archive(const Archive&) = delete;

  zip_int64_t Count() const { return zip_get_num_entries(archive_, 0); }
  ZipEntry Entry(zip_int64_t index) const {
    zip_stat_t stat;
    // An entry that can't be examined comes back with an empty name, which `Extract` and
    // `UnzipBytes` skip.
    if (zip_stat_index(archive_, index, 0, &stat) != 0 || !(stat.valid & ZIP_STAT_NAME)) return {};
    std::string name = stat.name;
    // Zip archives mark a folder by a slash at the end of its name.
    return {name, static_cast<int64_t>(stat.size), name.ends_with('/')};
  }
  // Hands an entry's content to the receiver piece by piece, until that answers false.
  template <class Receiver>
  bool Read(zip_int64_t index, Receiver&& receive) const {
    std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive_, index, 0),
                                                            &zip_fclose);
    if (!file) throw std::runtime_error(zip_strerror(archive_));
    std::vector<char> piece(step);
    while (true) {
      zip_int64_t count = zip_fread(file.get(), piece.data(), piece.size());
      if (count < 0) throw std::runtime_error(zip_file_strerror(file.get()));
      // True means that the entry was read to its end, false that the receiver stopped it. Errors
      // throw.
      if (count == 0) return true;
      if (!receive(std::string_view(piece.data(), static_cast<size_t>(count)))) return false;
    }
  }

 private:
  [[noreturn]] static void Fail(zip_error_t& reason) {
    // The text is copied first, since `zip_error_fini` may free the memory it lies in.
    std::string text = zip_error_strerror(&reason);
    zip_error_fini(&reason);
    throw std::runtime_error("Can't open the archive: " + text);
  }
  void SetPassword(const std::string& password) {
    if (!password.empty()) zip_set_default_password(archive_, password.c_str());
  }

  zip_t* archive_ = nullptr;
};

// Tells the callback, if there is one, and passes the result on, so that an exit can do both in
// one statement.
bool Finish(const Ref<UnzipCallback>& callback, bool result) {
  if (callback) callback->OnFinished(result);
  return result;
}

// Writes the entries in their order in the archive. The stop flag is read before each entry and
// after each written piece, so a large file can be broken off in the middle.
bool Extract(const Archive& archive, const std::string& outputPath,
             const std::atomic<bool>& stopNow, const Ref<UnzipCallback>& callback) {
  std::filesystem::create_directories(outputPath);
  for (zip_int64_t i = 0; i < archive.Count(); ++i) {
    if (stopNow) return Finish(callback, false);
    ZipEntry entry = archive.Entry(i);
    // When the callback declines an entry, it is left out without making the whole extraction
    // fail.
    if (entry.Name.empty() || (callback && !callback->OnPreUnzip(entry))) continue;
    std::string target;
    try {
      target = engine::pathInside(outputPath, entry.Name);
    } catch (const engine::Error&) {
      const std::string path = outputPath + "/" + entry.Name;
      // This throw leaves without a call of `OnFinished`. The overload that takes a file name
      // catches it and reports false; the one that takes bytes passes it on to its caller.
      throw std::runtime_error("unzip file path invalid " + path + " " +
                               std::filesystem::absolute(path).lexically_normal().string());
    }
    if (entry.IsDirectory) {
      std::filesystem::create_directories(target);
      continue;
    }
    try {
      // An archive may list a file without an entry for its folder.
      std::filesystem::create_directories(std::filesystem::path(target).parent_path());
      std::ofstream file(target, std::ios::binary);
      bool whole = archive.Read(i, [&](std::string_view piece) {
        if (!engine::hasRoom(target)) throw std::runtime_error("There is no room for " + target);
        file.write(piece.data(), static_cast<std::streamsize>(piece.size()));
        return !stopNow;
      });
      if (!whole) return Finish(callback, false);
      // The stream remembers a failed opening or write, and flushing brings out errors of data
      // still buffered. So one test here covers them all, before the callback hears that the entry
      // is done.
      if (!file.flush()) throw std::runtime_error("Can't write " + target);
      if (callback) callback->OnPostUnzip(entry);
    } catch (const std::exception& failure) {
      engine::Log::error(std::string("[Compression.UnzipFile]: ") + failure.what());
      return Finish(callback, false);
    }
  }
  return Finish(callback, true);
}

}  // namespace

// No algorithm means gzip. A value outside the enumeration matches no case and reaches the last
// line.
Bytes Compression::Compress(const Bytes& buffer, std::optional<Algorithm> algorithm) {
  LUA_STATIC(Compression, Compress, buffer, algorithm);
  switch (algorithm.value_or(GZIP)) {
    case GZIP: return Deflate(buffer, gzipWindow);
    case LZMA: return PackLzma(buffer);
    case ZLIB: return Deflate(buffer, zlibWindow);
  }
  return buffer;
}

Bytes Compression::Compress(const Bytes& buffer, int index, int length,
                            std::optional<Algorithm> algorithm) {
  LUA_STATIC_N(2, Compression, Compress, buffer, index, length, algorithm);
  // Tested before the range is cut: for an unknown algorithm such as 3 the whole buffer comes
  // back, and index and length aren't checked. The test relies on `GZIP` being the lowest value
  // and `ZLIB` the highest.
  bool known = !algorithm || (*algorithm >= GZIP && *algorithm <= ZLIB);
  return known ? Compress(Part(buffer, index, length), algorithm) : buffer;
}

Bytes Compression::Uncompress(const Bytes& buffer, std::optional<Algorithm> algorithm) {
  LUA_STATIC(Compression, Uncompress, buffer, algorithm);
  switch (algorithm.value_or(GZIP)) {
    case GZIP: return Inflate(buffer, gzipWindow);
    case LZMA: return UnpackLzma(buffer);
    case ZLIB: return Inflate(buffer, zlibWindow);
  }
  return buffer;
}

Bytes Compression::Uncompress(const Bytes& buffer, int index, int length,
                              std::optional<Algorithm> algorithm) {
  LUA_STATIC_N(2, Compression, Uncompress, buffer, index, length, algorithm);
  bool known = !algorithm || (*algorithm >= GZIP && *algorithm <= ZLIB);
  return known ? Uncompress(Part(buffer, index, length), algorithm) : buffer;
}

// Whatever goes wrong in opening or extracting is logged and becomes false here, unlike in the
// overload for bytes.
bool Compression::UnzipFile(const std::string& filePathName, const std::string& outputPath,
                            const std::atomic<bool>& stopNow, const std::string& password,
                            const Ref<UnzipCallback>& unzipCallback) {
  LUA_STATIC(Compression, UnzipFile, filePathName, outputPath, stopNow, password, unzipCallback);
  if (filePathName.empty() || outputPath.empty()) return Finish(unzipCallback, false);
  try {
    return Extract(Archive(filePathName, password), outputPath, stopNow, unzipCallback);
  } catch (const std::exception& failure) {
    engine::Log::error(std::string("[ZipUtility.UnzipFile]: ") + failure.what());
    return Finish(unzipCallback, false);
  }
}

bool Compression::UnzipFile(const Bytes& fileBytes, const std::string& outputPath,
                            const std::atomic<bool>& stopNow, const std::string& password,
                            const Ref<UnzipCallback>& unzipCallback) {
  LUA_STATIC_N(2, Compression, UnzipFile, fileBytes, outputPath, stopNow, password, unzipCallback);
  if (fileBytes.empty() || outputPath.empty()) return Finish(unzipCallback, false);
  // The temporary archive lives until `Extract` has returned, and `fileBytes` outlives both.
  return Extract(Archive(fileBytes, password), outputPath, stopNow, unzipCallback);
}

bool Compression::UnzipFile(const Bytes& bytes, const std::string& outputPath,
                            const std::string& password, const Ref<UnzipCallback>& cb) {
  LUA_STATIC_N(3, Compression, UnzipFile, bytes, outputPath, password, cb);
  // Stands in for a stop flag that is never set, for callers who don't need to stop.
  static const std::atomic<bool> never{false};
  return UnzipFile(bytes, outputPath, never, password, cb);
}

bool Compression::UnzipFile(std::istream& inputStream, const std::string& outputPath,
                            const std::atomic<bool>& stopNow, const std::string& password,
                            const Ref<UnzipCallback>& unzipCallback) {
  LUA_STATIC_N(4, Compression, UnzipFile, inputStream, outputPath, stopNow, password,
               unzipCallback);
  // Reads from the stream's present position to its end, so the whole archive is in memory before
  // the extraction starts.
  const Bytes all{std::istreambuf_iterator<char>(inputStream), {}};
  return UnzipFile(all, outputPath, stopNow, password, unzipCallback);
}

// A buffer that can't be opened as an archive throws, while a failure in reading the file is
// logged and gives nothing.
std::optional<Bytes> Compression::UnzipBytes(const std::optional<Bytes>& inBytes,
                                             const std::string& password,
                                             const Ref<UnzipCallback>& cb) {
  LUA_STATIC(Compression, UnzipBytes, inBytes, password, cb);
  if (!inBytes) {
    Finish(cb, false);
    return std::nullopt;
  }
  Archive archive(*inBytes, password);
  for (zip_int64_t i = 0; i < archive.Count(); ++i) {
    ZipEntry entry = archive.Entry(i);
    if (entry.Name.empty() || entry.IsDirectory) continue;
    Bytes content;
    try {
      archive.Read(i, [&](std::string_view piece) {
        // Counts the bytes that really came out instead of relying on the size the archive states.
        if (content.size() > largestInMemory)
          throw std::runtime_error(entry.Name + " is too large");
        content.insert(content.end(), piece.begin(), piece.end());
        return true;
      });
      // Returns within the first round that finds a file, so later entries aren't read. An empty
      // file gives empty content, not nothing.
      return content;
    } catch (const std::exception& failure) {
      Logger::LogError(std::string("[Compression.UnzipFile]: ") + failure.what());
      return std::nullopt;
    }
  }
  return std::nullopt;
}

}  // namespace client
