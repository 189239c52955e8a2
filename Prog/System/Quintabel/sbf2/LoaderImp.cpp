#include "sbf2/LoaderImp.h"

#include "ovs/Log.h"
#include "sbf2/LoaderClass.h"
#include "thread/Clock.h"
#include "trace/Tracer.h"

namespace sbf2 {
namespace {

constexpr size_t maxPathLength = 255;

} // namespace

_SBF_LOADER_FAST_IMP::_SBF_LOADER_FAST_IMP(SBF_LOADER_FAST& owner, std::string_view path,
                                           datamng::IAllocatorMap* allocatorMap)
    : _owner(owner), _path(path.substr(0, maxPathLength)), _allocatorMap(allocatorMap) {
    if (LOADER_CLASS* const loaders = LOADER_CLASS::instance()) {
        loaders->_loaders.add(this);
    }
}

_SBF_LOADER_FAST_IMP::~_SBF_LOADER_FAST_IMP() {
    if (LOADER_CLASS* const loaders = LOADER_CLASS::instance()) {
        loaders->_loaders.remove(this);
    }
}

SBF_RC _SBF_LOADER_FAST_IMP::ProcessYield(uint32_t budgetMilliseconds) {
    tq::trace::NamedScope const profile("sbf2::SBF_LOADER_FAST::ProcessYield");
    Stage const before = _stage;
    SBF_RC const result = _step(timer::getMilliseconds() + budgetMilliseconds);
    if (isFailure(result) && before != Failed) {
        OVS_LOG_ERROR(logChannel) << "ProcessYield(" << path() << ") error occure on stage #"
                                  << unsigned{_stage} << " (prev #" << unsigned{before} << ")";
        _stage = Failed;
    }
    return result;
}

SBF_RC _SBF_LOADER_FAST_IMP::StartUnLoading() {
    OVS_LOG_REPORT(logChannel) << "StartUnLoading: " << path();
    if (_stage == Start) {
        _stage = Idle;
        return SBF_RC_SUCCESS;
    }
    _stage = Unloading;
    return SBF_RC_IN_PROGRESS;
}

void _SBF_LOADER_FAST_IMP::unloadEntries() {
    if (_fileSet) {
        _fileSet->unloadAll();
    }
}

SBF_RC _SBF_LOADER_FAST_IMP::Request(FileSet::Request kind, int fileId) {
    bool const isLoad = kind == FileSet::Request::Load;
    // The primary file goes only with the loader.
    int const firstId = isLoad ? 0 : 1;
    if (!_fileSet || fileId < firstId || fileId >= noFile || fileId >= std::ssize(_fileSet->tables().files)) {
        return SBF_RC_FAIL;
    }
    if (_stage == Ready) {
        _stage = Loading;
    }
    OVS_LOG_REPORT(logChannel) << (isLoad ? "Request to load additional sbf file "
                                          : "Request to unload additional sbf file ")
                               << fileId << ": " << _fileSet->tables().files[fileId].name.c_str();
    return _fileSet->request(kind, static_cast<uint8_t>(fileId)) ? SBF_RC_IN_PROGRESS : SBF_RC_FAIL;
}

SBF_RC _SBF_LOADER_FAST_IMP::_step(uint64_t deadline) {
    switch (_stage) {
    case Start:
        return _StartPrimaryLoading();
    case Wait:
        return _WaitPrimaryFile(deadline);
    case SetUp:
        return _setUp();
    case Loading:
        return _load(deadline);
    case Unloading:
        unloadEntries();
        _stage = Unloaded;
        return SBF_RC_SUCCESS;
    case Failed:
        return SBF_RC_FAIL;
    default:
        return SBF_RC_SUCCESS;
    }
}

SBF_RC _SBF_LOADER_FAST_IMP::_StartPrimaryLoading() {
    _primary = std::make_unique<FileImage>(_path, _allocatorMap);
    if (isFailure(_primary->status())) {
        return _failIn("_StartPrimaryLoading(", "_StartFileLoading() failed");
    }
    _stage = Wait;
    return SBF_RC_IN_PROGRESS;
}

SBF_RC _SBF_LOADER_FAST_IMP::_WaitPrimaryFile(uint64_t deadline) {
    _primary->advance(deadline);
    if (isUnderWay(_primary->status())) {
        return SBF_RC_IN_PROGRESS;
    }
    if (isFailure(_primary->status())) {
        return _failIn("_WaitPrimaryFile(", "loading failed");
    }
    _header = Header::read(_primary->bytes());
    if (!_header) {
        return _failIn("_WaitPrimaryFile(", "_LoadHeader() failed");
    }
    _stage = SetUp;
    return SBF_RC_IN_PROGRESS;
}

SBF_RC _SBF_LOADER_FAST_IMP::_setUp() {
    std::optional<Tables> tables = Tables::read(_primary->bytes(), *_header);
    if (!tables) {
        return SBF_RC_FAIL;
    }
    tables->files.front().image = std::move(_primary);
    if (!tables->contentsFit(tables->files.front())) {
        return SBF_RC_FAIL;
    }
    _fileSet = std::make_unique<FileSet>(_owner, std::move(*tables), _path, _allocatorMap);
    _stage = Loading;
    return SBF_RC_IN_PROGRESS;
}

SBF_RC _SBF_LOADER_FAST_IMP::_load(uint64_t deadline) {
    SBF_RC const result = _fileSet->step(deadline);
    if (isFailure(result)) {
        OVS_LOG_ERROR(logChannel) << "ProcessYield(SBF_LOADER_LOADING) failed with: " << path();
    } else if (result == SBF_RC_SUCCESS) {
        _stage = Ready;
    }
    return result;
}

SBF_RC _SBF_LOADER_FAST_IMP::_failIn(char const* step, char const* reason) {
    OVS_LOG_ERROR(logChannel) << step << '"' << path() << "\") error because " << reason;
    _stage = Failed;
    return SBF_RC_FAIL;
}

} // namespace sbf2
