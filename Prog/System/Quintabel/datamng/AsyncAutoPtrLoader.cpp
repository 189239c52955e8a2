/*
 * Walks a section's references with a cursor that survives between calls, and runs one child
 * loader at a time to its end before it moves on. A file that is already loaded gets no child and
 * is just asked whether it is ready.
 */
#include "datamng/AsyncAutoPtrLoader.h"

#include "datamng/AsyncFileLoader.h"
#include "datamng/SectionData.h"

namespace datamng {

AsyncAutoPtrLoader::AsyncAutoPtrLoader(AsyncFileLoader& owner) : _owner(owner) {}

AsyncAutoPtrLoader::~AsyncAutoPtrLoader() = default;

AsyncAutoPtrLoader::Status AsyncAutoPtrLoader::step(SectionData const& section) {
    for (; _cursor < section.references().size(); ++_cursor) {
        if (Status const status = _stepFile(section.references()[_cursor].file); status != Status::Done) {
            // The cursor stays where it is, so the next call takes up the same reference.
            return status;
        }
    }
    return Status::Done;
}

AsyncAutoPtrLoader::Status AsyncAutoPtrLoader::_stepFile(ExtPointerData const& file) {
    if (!_child) {
        if (file.isLoaded()) {
            return AsyncFileLoader::_isReady(file) ? Status::Done : Status::Working;
        }
        _child = std::make_unique<AsyncFileLoader>(file.getFileName(), true, true, _owner._allocatorMap);
        _child->_parent = &_owner;
        _child->start();
    }
    _child->update();
    if (!_child->isFinished()) {
        return Status::Working;
    }
    bool const hasLoaded = _child->getState() == AsyncFileLoader::State::Done;
    // The result has been read by now. The next reference can start its own child only once this
    // one is gone.
    _child.reset();
    return hasLoaded ? Status::Done : Status::Failed;
}

} // namespace datamng
