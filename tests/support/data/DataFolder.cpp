/*
 * Runs the data manager over a mounted folder and writes builder images there as data files. The
 * common pool tells whether a manager is already running, and the destructor stops only one that
 * this object started.
 */
#include "tests/support/data/DataFolder.h"

#include "datamng/DataMng.h"
#include "tools/builder/DataFile.h"

namespace support {
namespace {

constexpr uint32_t commonPoolSize = 1 << 20;

} // namespace

DataFolder::DataFolder(uint32_t fileTableNodes) : _ownsDataManager(!datamng::commonPool()) {
    if (_ownsDataManager) {
        datamng::init("", fileTableNodes, commonPoolSize);
    }
}

DataFolder::~DataFolder() {
    if (_ownsDataManager) {
        datamng::term();
    }
}

void DataFolder::writeImage(std::string const& name, builder::Image const& image) const {
    write(name, builder::dataFile(name, image));
}

bool DataFolder::withOwnDataManager(std::function<bool()> const& attempt) {
    constexpr uint32_t fileTableNodes = 64;
    constexpr uint32_t poolBytes = 64 * 1024;
    datamng::term();
    // False means that the manager didn't start, in which case `attempt` isn't called, or that
    // `attempt` itself returned false.
    bool const result = datamng::init("", fileTableNodes, poolBytes) && attempt();
    datamng::term();
    return result;
}

} // namespace support
