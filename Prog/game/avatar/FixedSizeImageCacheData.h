#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "game/avatar/FetchedPicture.h"
#include "thread/ThreadObject.h"

#include <map>
#include <string_view>

namespace avatar::detail {

/// The place of one picture in the cache's texture.
struct Cell : cstl::ExclusiveBidirectionalList<Cell>::Item {
    static constexpr size_t maxKeyLength = 127;

    enum State { Free, Requested, Ready, StateCount };

    /// The texel of its top left corner, which never changes.
    uint32_t x = 0;
    uint32_t y = 0;

    char key[maxKeyLength + 1] = {};
    State state = Free;
    /// Changes whenever the cell loses its key, which tells a picture on its way that it is too late.
    uint32_t serial = 0;
};

/// The cells of a `FixedSizeImageCache`, and the thread that fills them, newest request first. The methods
/// are for the main thread.
class FixedSizeImageCacheData final : private thread::ThreadObject {
public:
    /// The texture must outlive it.
    FixedSizeImageCacheData(mem::PoolPtr const& pool, std::shared_ptr<FixedSizeImageProvider> provider,
                            gfx::tex::Texture& texture);
    ~FixedSizeImageCacheData() override;

    /// A new key gets a free cell, or else the ready one used least recently, or else that of the oldest
    /// request; it is transparent until its picture arrives. Null when there are no cells at all.
    Cell const* getCell(char const* key);

    /// Forgets every key.
    void reset();

private:
    void run() override;
    void _fetchNewest();
    void _commit(Cell const& cell, uint32_t serial, FetchedPicture& picture);
    void _clearTexels(Cell const& cell) const;

    // These need the lock.
    Cell* _takeCell();
    /// To the end of that state's list.
    void _move(Cell& cell, Cell::State state);
    void _forgetKey(Cell& cell);

    std::shared_ptr<FixedSizeImageProvider> const _provider;
    gfx::tex::Texture& _texture;
    /// Expires with this object, for the commits that are still queued.
    std::shared_ptr<FixedSizeImageCacheData*> const _self = std::make_shared<FixedSizeImageCacheData*>(this);
    std::atomic<bool> _isStopping = false;

    thread::CriticalSection _lock;
    cstl::ArrayPooled<Cell> _cells;
    /// Each cell is in the one of its state.
    cstl::ExclusiveBidirectionalList<Cell> _lists[Cell::StateCount];
    /// The texts are the cells' own.
    std::map<std::string_view, Cell*> _cellsByKey;
};

} // namespace avatar::detail
