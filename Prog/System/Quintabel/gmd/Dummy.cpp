/*
 * Keeps the list of dummy creators that exist, and has each of them make or destroy its dummy in
 * the given pool.
 */
#include "gmd/Dummy.h"

namespace gmd {
namespace {

// Constant-initialised, so it is ready before any creator registers itself.
constinit cstl::ExclusiveBidirectionalList<DummyCreator> registry;

} // namespace

DummyCreator::DummyCreator() {
    registry.push_back(*this);
}

DummyCreator::~DummyCreator() {
    registry.erase(*this);
}

void DummyCreator::createAll(mem::PoolPtr const& pool) {
    for (DummyCreator& creator : registry) {
        creator.create(pool);
    }
}

void DummyCreator::destroyAll(mem::PoolPtr const& pool) {
    for (DummyCreator& creator : registry) {
        creator.destroy(pool);
    }
}

} // namespace gmd
