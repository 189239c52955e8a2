#include "datamng/LoadFile.h"

#include "datamng/AsyncFileLoader.h"
#include "datamng/FileRecord.h"
#include "datamng/SectionData.h"
#include "ovs/Log.h"

namespace datamng::detail {

bool ensureLoaded(ExtPointerData const& file) {
    if (file.isNull()) {
        return false;
    }
    SectionData const* section = file.getRecord()->section();
    if (section && section->pendingLoader()) {
        section->pendingLoader()->finishForOthers();
        section = file.getRecord()->section();
    }
    return section || AsyncFileLoader(file.getFileName()).loadSync();
}

void logWrongRoot(char const* name) {
    OVS_LOG_ERROR("DataMng") << "File " << name << " does not hold the expected kind of data";
}

} // namespace datamng::detail
