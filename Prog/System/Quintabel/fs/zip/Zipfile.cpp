/*
 * Reads entries of an archive, a stored one by seeking in its bytes and a compressed one by
 * inflating them in order. A compressed read checks the offset, inflates into a scratch buffer
 * until it gets there, and then inflates into the destination. When zlib runs out of input,
 * `_refill` fetches more. The lock is held around the calls on the archive, not while inflating.
 */
#include "fs/zip/Zipfile.h"

#include "mem/Malloc.h"
#include "ovs/Log.h"

#include <algorithm>

namespace fs::async::zip {
namespace {

constexpr uint32_t fastForwardStep = 256;
/// Negative, because a zip entry has no zlib header.
constexpr int rawWindowBits = -MAX_WBITS;

} // namespace

ZipfileBase::~ZipfileBase() {
    thread::ScopedLock const guard(_source.lock);
    zip_fclose(_source.bytes);
}

bool ZipfileStored::read(uint32_t offset, std::span<uint8_t> destination) {
    thread::ScopedLock const guard(_source.lock);
    // A short read counts as a failure: asking for 100 bytes when 50 are left gives false.
    return zip_fseek(_source.bytes, offset, SEEK_SET) == 0 &&
           zip_fread(_source.bytes, destination.data(), destination.size()) == std::ssize(destination);
}

ZipfileCompressed::ZipfileCompressed(Driver* driver, char const* path, uint32_t size, Source source)
    : ZipfileBase(driver, path, size, source) {
    // `inflateInit2` allocates through these, so they must be set before it runs.
    _stream.zalloc = zlibAlloc_static;
    _stream.zfree = zlibFree_static;
    // Should this fail, so does every inflate.
    inflateInit2(&_stream, rawWindowBits);
}

bool ZipfileCompressed::check(uint32_t offset, uint32_t, void*) {
    // With 1000 bytes inflated, offsets 1000 and 1500 pass and 999 is refused.
    if (offset < _position) {
        OVS_LOG_ERROR(zipLogChannel) << "Compressed files can be read only in stream mode, no random access "
                                        "(only fast-forward supported)";
        return false;
    }
    return true;
}

bool ZipfileCompressed::read(uint32_t offset, std::span<uint8_t> destination) {
    // Again, because reads that were queued before this one may have gone past it.
    if (!check(offset, 0, nullptr)) {
        return false;
    }
    while (offset > _position) {
        OVS_LOG_WARNING(zipLogChannel)
            << "making fast-forward while inflating. That could be perfomance issue";
        uint8_t scratch[fastForwardStep];
        // Each step moves `_position` on. From 100 to an offset of 700 the steps are 256, 256 and
        // 88 bytes.
        if (!_inflate({scratch, std::min(offset - _position, fastForwardStep)})) {
            OVS_LOG_WARNING(zipLogChannel) << "error while making fast-forward inflate";
            return false;
        }
    }
    return _inflate(destination);
}

bool ZipfileCompressed::_inflate(std::span<uint8_t> out) {
    _stream.next_out = out.data();
    _stream.avail_out = static_cast<uInt>(out.size());
    while (_stream.avail_out > 0) {
        int const result = inflate(&_stream, Z_SYNC_FLUSH);
        // Taken over before the result is judged, so the position matches the stream even after a
        // failure.
        _position = static_cast<uint32_t>(_stream.total_out);
        if (result == Z_STREAM_END && _stream.avail_out > 0) {
            OVS_LOG_ERROR(zipLogChannel) << "inflate returned Z_STREAM_END, but dst buffer is not full";
            return false;
        }
        // Z_BUF_ERROR means that zlib could make no progress. Output space is left here, so input
        // is what it lacks, as on the very first call, and after a refill the loop tries again.
        bool const goesOn = result == Z_OK || result == Z_STREAM_END || (result == Z_BUF_ERROR && _refill());
        if (!goesOn) {
            OVS_LOG_ERROR(zipLogChannel) << "inflateResult=" << result;
            return false;
        }
    }
    return true;
}

bool ZipfileCompressed::_refill() {
    thread::ScopedLock const guard(_source.lock);
    // Overwrites the whole buffer, so it may run only when zlib has used up the old input. At the
    // entry's end or on an error, no input is left and the caller gives up.
    zip_int64_t const count = zip_fread(_source.bytes, _input, sizeof(_input));
    _stream.next_in = _input;
    _stream.avail_in = count > 0 ? static_cast<uInt>(count) : 0;
    return count > 0;
}

void* ZipfileCompressed::zlibAlloc_static(void*, unsigned items, unsigned size) {
    return ovsCalloc(items, size);
}

void ZipfileCompressed::zlibFree_static(void*, void* address) {
    ovsFree(address);
}

} // namespace fs::async::zip
