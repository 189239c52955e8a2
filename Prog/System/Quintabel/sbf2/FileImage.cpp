/*
 * Reads one file asynchronously and adopts the bytes of its section without copying them. The
 * constructor starts the read, advance() drives it, and _finishIfRead() turns its end into success
 * or failure. A list of the images alive lets _takeBytes() refuse bytes that another image already
 * holds.
 */
#include "sbf2/FileImage.h"

#include "datamng/FileTable.h"
#include "datamng/SectionData.h"
#include "ovs/Log.h"
#include "sbf2/Header.h"
#include "thread/Clock.h"

#include <thread>

namespace sbf2 {
namespace {

cstl::ExclusiveBidirectionalList<FileImage>& allImages() {
    static cstl::ExclusiveBidirectionalList<FileImage> list;
    return list;
}

} // namespace

FileImage::FileImage(std::string path, datamng::IAllocatorMap* allocatorMap) : _path(std::move(path)) {
    // Joins the list ahead of the early returns, since the destructor erases the image in each
    // case.
    allImages().push_back(*this);
    datamng::FileTable const* const table = datamng::FileTable::instance();
    if (!table) {
        return;
    }
    fs::async::PathBuffer name;
    // Cut to fit, an over-long path might name another file.
    if (_path.size() < sizeof(name) && table->makeRelativePath(_path.c_str(), name, sizeof(name))) {
        _path = name;
    }
    if (table->isLoaded(_path.c_str())) {
        _logSecondCopy();
    } else if (_file.assignFile(_path.c_str())) {
        _status = SBF_RC_IN_PROGRESS;
        _loader = std::make_unique<datamng::AsyncFileLoader>(_path.c_str(), true, true, allocatorMap);
        _loader->start();
        // The read may be over as soon as it starts; the status is then final before advance() is
        // called.
        _finishIfRead();
    }
}

FileImage::~FileImage() {
    allImages().erase(*this);
}

void FileImage::advance(uint64_t deadline) {
    while (_loader) {
        _loader->update();
        _finishIfRead();
        // The deadline is checked after an update, so even a deadline of 0 gets one update per
        // call.
        if (!_loader || timer::getMilliseconds() >= deadline) {
            return;
        }
        std::this_thread::yield();
    }
}

void FileImage::_finishIfRead() {
    if (_loader->isFinished()) {
        bool const isRead = _loader->getState() == datamng::AsyncFileLoader::State::Done;
        // Dropping the loader is what ends the loop in advance(), whether the read succeeded or
        // not.
        _loader.reset();
        _status = isRead && _takeBytes() ? SBF_RC_SUCCESS : SBF_RC_FAIL;
    }
}

bool FileImage::_takeBytes() {
    datamng::SectionData const* const section = _file.getRecord()->section();
    if (!section || section->directory()) {
        return refuseFormat("the file holds no plain data");
    }
    std::span<std::byte> const bytes = section->bytes().subspan(section->rootOffset());
    // Another loader may have been reading the file at the same time, or under another name.
    for (FileImage const& other : allImages()) {
        // The list includes this image too, but its own _bytes are still empty and can't match.
        // Empty sections aren't compared, as two null pointers might look like a shared file.
        if (!bytes.empty() && other._bytes.data() == bytes.data()) {
            _logSecondCopy();
            return false;
        }
    }
    _bytes = bytes;
    return true;
}

void FileImage::_logSecondCopy() const {
    OVS_LOG_ERROR(logChannel)
        << "Gentelmen! I announce with deep regret that now sbf cannot hold more than one "
           "sbf file with the same name in memory at once.";
    OVS_LOG_ERROR(logChannel) << "And its seems that you are trying to exactly that with sbf file: "
                              << _path.c_str();
    OVS_LOG_ERROR(logChannel)
        << "Please, sit down and think one more time: why the hell you need absolutly same "
           "sbf file in memory two times?!?!?";
}

} // namespace sbf2
