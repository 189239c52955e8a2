#pragma once

#include "tests/support/files/MountedFolder.h"

#include <functional>

namespace builder {
class Image;
}

namespace support {

/// A mounted temporary folder with the data manager running over it.
///
///     support::DataFolder data;
///     data.writeImage("/clips/walk", image);
///     auto const clip = datamng::loadFile<anim::Clip>("/clips/walk");
class DataFolder : public MountedFolder {
public:
    /// Starts the data manager unless it is running already, and then also stops it again.
    explicit DataFolder(uint32_t fileTableNodes = 2000);
    ~DataFolder();

    /// A data-manager file whose one section is the image, under the file's own name.
    void writeImage(std::string const& name, builder::Image const& image) const;

    /// Runs `attempt` with a data manager of its own, and leaves none running. The file table keeps every
    /// name that it has heard, so only this way do the pools balance after a file with damaged names.
    static bool withOwnDataManager(std::function<bool()> const& attempt);

private:
    bool _ownsDataManager;
};

} // namespace support
