/*
 * Assigns keys to the cells of a texture, and has a thread fetch their pictures. `getCell` puts a
 * new key's cell in the Requested list; the thread fetches the picture, moves the cell to Ready
 * and posts the upload to the main thread. The lock guards cells, lists and key map, which both
 * threads use.
 */
#include "game/avatar/FixedSizeImageCacheData.h"

#include "gfx/tex/Texture.h"
#include "gfx/tex/ios/Texture.h"

#include <vector>

namespace avatar::detail {
namespace {

using thread::Priority;

constexpr uint32_t stackBytes = 64 * 1024;
/// After every pass, so that pictures trickle in.
constexpr uint32_t pauseMilliseconds = 10;

} // namespace

FixedSizeImageCacheData::FixedSizeImageCacheData(mem::PoolPtr const& pool,
                                                 std::shared_ptr<FixedSizeImageProvider> provider,
                                                 gfx::tex::Texture& texture)
    : ThreadObject(Priority::between(Priority::current(), Priority::maximum()), thread::StackSize(stackBytes),
                   "FixedSizeImageCacheData-thread"),
      _provider(std::move(provider)),
      _texture(texture) {
    // Only whole cells count: pictures of 50 texels in a texture of 1024 give 20 columns and 20
    // rows. Cell 21 then lies at x 50, y 50.
    uint32_t const columns = texture.getWidth() / _provider->width;
    uint32_t const rows = texture.getHeight() / _provider->height;
    _cells.setCapacity(columns * rows, pool);
    for (uint32_t index = 0; index < _cells.capacity(); ++index) {
        _cells.push_back({});
        Cell& cell = _cells[index];
        cell.x = index % columns * _provider->width;
        cell.y = index / columns * _provider->height;
        _lists[Cell::Free].push_back(cell);
    }
    // Comes last, as the thread may use the cells at once.
    start();
}

FixedSizeImageCacheData::~FixedSizeImageCacheData() {
    _isStopping = true;
    // The thread uses the members, so it must have ended before they are destroyed.
    wait();
}

Cell const* FixedSizeImageCacheData::getCell(char const* key) {
    std::string_view const name = std::string_view(key ? key : "").substr(0, Cell::maxKeyLength);
    thread::ScopedLock const lock(_lock);
    if (auto const known = _cellsByKey.find(name); known != _cellsByKey.end()) {
        if (known->second->state == Cell::Ready) {
            // Moving a cell to the end of its own list marks it as the most recently used.
            _move(*known->second, Cell::Ready);
        }
        return known->second;
    }
    Cell* const cell = _takeCell();
    if (cell) {
        cell->key[name.copy(cell->key, name.size())] = 0;
        _cellsByKey.emplace(cell->key, cell);
        _move(*cell, Cell::Requested);
        _clearTexels(*cell);
    }
    return cell;
}

void FixedSizeImageCacheData::reset() {
    thread::ScopedLock const lock(_lock);
    for (Cell::State const state : {Cell::Ready, Cell::Requested}) {
        while (!_lists[state].empty()) {
            _forgetKey(*_lists[state].last());
        }
    }
}

// Prefers a free cell, then the ready one used least recently, then the oldest request, which is
// given up.
Cell* FixedSizeImageCacheData::_takeCell() {
    for (Cell::State const state : {Cell::Free, Cell::Ready, Cell::Requested}) {
        if (Cell* const cell = _lists[state].first()) {
            if (state != Cell::Free) {
                _forgetKey(*cell);
            }
            return cell;
        }
    }
    return nullptr;
}

void FixedSizeImageCacheData::_move(Cell& cell, Cell::State state) {
    // The old state names the list to leave, so it is overwritten last.
    _lists[cell.state].erase(cell);
    _lists[state].push_back(cell);
    cell.state = state;
}

void FixedSizeImageCacheData::_forgetKey(Cell& cell) {
    _cellsByKey.erase(cell.key);
    // Tells a fetch or upload still under way that the cell is no longer its own.
    ++cell.serial;
    _move(cell, Cell::Free);
}

void FixedSizeImageCacheData::_clearTexels(Cell const& cell) const {
    std::vector<gfx::Argb> transparent(_provider->width * _provider->height);
    gfx::tex::ios::Texture::updateRegion(&_texture, cell.x, cell.y, _provider->width, _provider->height,
                                         transparent.data());
}

void FixedSizeImageCacheData::run() {
    while (!_isStopping) {
        _fetchNewest();
        thread::sleep(pauseMilliseconds);
    }
}

void FixedSizeImageCacheData::_fetchNewest() {
    Cell* cell = nullptr;
    Cell wanted;
    {
        thread::ScopedLock const lock(_lock);
        cell = _lists[Cell::Requested].last();
        if (!cell) {
            return;
        }
        // A copy, because the cell may get another key while the lock is released for the fetch.
        wanted = *cell;
    }

    FetchedPicture picture(_provider, wanted.key);
    {
        thread::ScopedLock const lock(_lock);
        if (_isStopping || cell->serial != wanted.serial) {
            return;
        }
        if (!picture) {
            // The key is forgotten too, so the next `getCell` for it makes a new request.
            _forgetKey(*cell);
            return;
        }
        // Ready comes before the upload, so the cell stays transparent until the main thread gets
        // to it.
        _move(*cell, Cell::Ready);
    }

    std::move(picture).postToMainThread(
        [self = std::weak_ptr(_self), cell, serial = wanted.serial](FetchedPicture& arrived) {
            if (auto const alive = self.lock()) {
                (*alive)->_commit(*cell, serial, arrived);
            }
        });
}

void FixedSizeImageCacheData::_commit(Cell const& cell, uint32_t serial, FetchedPicture& picture) {
    thread::ScopedLock const lock(_lock);
    // The cell may have changed hands between posting and arrival, so the serial is compared once
    // more.
    if (cell.serial == serial) {
        picture.uploadTo(&_texture, cell.x, cell.y);
    }
}

} // namespace avatar::detail
