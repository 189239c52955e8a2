#include "net/core/drivers/Signature.h"

#include "cstl/Crc32.h"
#include "net/core/detail/BigEndianWord.h"
#include "net/core/detail/GenericLightweight.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

using detail::BigEndianWord;

void deliverIfTagged(detail::GenericLink& link, BigEndianWord tag, cstl::Bytes packet) {
    if (tag.startsPacket(packet)) {
        link.deliverPackets(packet.subspan(BigEndianWord::size));
    }
}

class SignatureLink final : public detail::WrappingLink {
public:
    explicit SignatureLink(Driver& driver) : WrappingLink(driver) {}

private:
    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override;
};

class Signature final : public detail::WrappingBaseWithLinks<SignatureLink> {
public:
    Signature(DriverPtr const& lower, uint32_t linkCount, uint32_t tag, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities(), pool), _tag(tag) {}

    BigEndianWord tag() const { return _tag; }

    void send(SendTargetList* targets, PacketChain const& packet) override {
        sendBelow(targets, {_tag.bytes(), &packet});
    }

private:
    BigEndianWord const _tag;
};

void SignatureLink::onIncomingPackets(LinkPtr const&, cstl::Bytes packet) {
    deliverIfTagged(*this, static_cast<Signature&>(driver()).tag(), packet);
}

class LightweightSignature final : public detail::GenericLightweight {
public:
    LightweightSignature(LinkPtr const& lower, uint32_t tag, mem::PoolPtr const& pool)
        : GenericLightweight(lower, 0, pool), _tag(tag) {}

    void send(SendTargetList* targets, PacketChain const& packet) override {
        if (targets) {
            lower().send({_tag.bytes(), &packet});
        }
    }

private:
    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override {
        deliverIfTagged(ownLink(), _tag, packet);
    }

    BigEndianWord const _tag;
};

} // namespace

DriverPtr createSignature(DriverPtr const& lower, uint32_t linkCount, char const* tagName,
                          mem::PoolPtr const& pool) {
    return lower ? Driver::create<Signature>(pool, lower, linkCount, typeIdOfName(tagName)) : nullptr;
}

LinkPtr createLightweightSignature(LinkPtr const& lower, char const* tagName, mem::PoolPtr const& pool) {
    return createLightweightSignature(lower, typeIdOfName(tagName), pool);
}

LinkPtr createLightweightSignature(LinkPtr const& lower, uint32_t tag, mem::PoolPtr const& pool) {
    return detail::GenericLightweight::createLink<LightweightSignature>(pool, lower, tag);
}

} // namespace net::core::drivers
