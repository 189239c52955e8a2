#include "game/model/MultiObserver.h"

#include "game/model/BaseNode.h"

namespace model {

class MultiObserver::Servant final : public Observer,
                                     public cstl::SafeExclusiveBDList<Servant, MultiObserver>::Item,
                                     public cstl::DeferredDeletion {
public:
    Servant(MultiObserver& owner, bool recursive) : _owner(owner), _recursive(recursive) {}

    void dismiss() {
        Observer::unlink();
        _owner._servants.erase(*this);
        requestDeletion();
    }

private:
    void onEvent(BaseNode* subject, EventCode code) override {
        UseScope const inUse(*this);
        _owner.onEvent(subject, code);
        if (isDeletionRequested()) {
            return;
        }
        if (code == Event_OnDelete) {
            dismiss();
        } else if (code == Event_OnSubAdd && _recursive && !subject->isDeletionRequested()) {
            _owner._addServant(*subject, true);
        }
    }

    void _deleteNow() override { mem::destroy(pool(), this); }

    MultiObserver& _owner;
    bool _recursive;
};

MultiObserver::~MultiObserver() {
    for (Servant& servant : _servants) {
        servant.dismiss();
    }
}

void MultiObserver::attach(BaseNode* node, bool recursive) {
    if (!node) {
        return;
    }
    _addServant(*node, recursive);
    for (uint32_t index = 0; recursive && index < node->getSubsCount(); ++index) {
        attach(node->getSub(index), true);
    }
}

void MultiObserver::_addServant(BaseNode& node, bool recursive) {
    if (Servant* const servant = create<Servant>(*this, recursive)) {
        node.addObserver(servant);
        _servants.push_back(*servant);
    }
}

} // namespace model
