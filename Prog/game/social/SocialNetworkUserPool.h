#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/Singleton.h"

namespace social {

/// Memory that is set aside for a back-end's user data; this platform's needs none. A start-up step owns it.
class SocialNetworkUserPool : public cstl::Singleton<SocialNetworkUserPool> {
public:
    explicit SocialNetworkUserPool(uint32_t bytes) { _block.setCapacity(bytes); }

    uint32_t capacity() const { return _block.capacity(); }

private:
    cstl::ArrayPooled<std::byte> _block;
};

} // namespace social
