/*
 * Ties one movie instance to a place in the manager's list. A reference is linked only after its
 * instance has been created and started, and unlinked before the instance goes, so the manager
 * never meets one without an instance.
 */
#include "swf/FlashRef.h"

#include "ovs/Log.h"
#include "swf/FlashInstance.h"
#include "swf/FlashManager.h"
#include "swf/LogChannel.h"

namespace swf {

FlashRef::FlashRef(char const* name) {
    createInstance(name);
}

FlashRef::~FlashRef() {
    destroyInstance();
}

void FlashRef::createInstance(char const* name) {
    // This resets level, speed and flags as well, so settings have to be made after this call, not
    // before.
    destroyInstance();
    FlashManager* const manager = FlashManager::instance();
    MovieFile const file = manager ? manager->loadFlashFile(name) : MovieFile();
    if (file.isNull()) {
        OVS_LOG_ERROR(refLogChannel) << "flash data not found: " << name;
        return;
    }
    _instance = FlashInstance::create(file);
    if (!_instance) {
        OVS_LOG_ERROR(refLogChannel) << "cannot create flash instance: " << name;
        return;
    }
    _instance->play(0, 0, true);
    manager->_addFlashRef(*this);
}

void FlashRef::destroyInstance() {
    unlink();
    _level = defaultLevel;
    _playSpeed = 1;
    _isPaused = false;
    _isHidden = false;
    // Its listeners hear of the end only when this reference, which they may destroy, is done with.
    std::unique_ptr<FlashInstance> const ending = std::move(_instance);
}

void FlashRef::setLevel(uint32_t level) {
    _level = level;
    // Without an instance the level is only stored; a later createInstance puts it back to the
    // default.
    if (FlashManager* const manager = FlashManager::instance(); manager && _instance) {
        manager->_addFlashRef(*this);
    }
}

} // namespace swf
