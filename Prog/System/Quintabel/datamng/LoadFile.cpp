#include "datamng/LoadFile.h"

#include "datamng/AsyncFileLoader.h"
#include "ovs/Log.h"

namespace datamng::detail {

bool ensureLoaded(ExtPointerData const& file) {
    return file.isLoaded() || (!file.isNull() && AsyncFileLoader(file.getFileName()).loadSync());
}

void logWrongRoot(char const* name) {
    OVS_LOG_ERROR("DataMng") << "File " << name << " does not hold the expected kind of data";
}

} // namespace datamng::detail
