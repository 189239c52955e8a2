#pragma once

#include "sbf2/Importing.h"

namespace sbf2 {

/// A primary file in memory and the files that it lists: which of them are wanted, read and imported. One
/// file is read at a time, and requests wait until it has arrived.
class FileSet {
public:
    static constexpr size_t maxRequests = 199;

    enum class Request { Cancelled, Load, Unload };

    /// Requests what is loaded at the start. The first file has its image, and its contents fit that.
    FileSet(SBF_LOADER_FAST& loader, Tables tables, std::string primaryPath,
            datamng::IAllocatorMap* allocatorMap);

    /// Cancels earlier requests for the file. False when the queue is full.
    bool request(Request kind, uint8_t fileId);

    /// Works until something is finished or the millisecond clock reaches the deadline. Success means that
    /// nothing is left to do.
    SBF_RC step(uint64_t deadline);

    /// Due before the set dies. It leaves the files in memory.
    void unloadAll() { _importing.unloadAll(); }

    /// The latest step found nothing but entries waiting for others, which only a new request can bring in.
    bool isStalled() const { return _isStalled && _requests.empty(); }
    bool isParseQueueEmpty() const { return _parseQueue.empty(); }

    Tables& tables() { return _tables; }
    Importing const& importing() const { return _importing; }

private:
    struct QueuedRequest {
        Request kind;
        uint8_t fileId;
    };

    void _requestEntry(uint16_t index);
    void _requestReferencesOf(ImportEntry const& entry);
    void _requestEntriesOf(FILE_INFO const& file);
    void _queueForImport(FILE_INFO& file);

    SBF_RC _CheckFileQueue(uint64_t deadline);
    SBF_RC _advanceTransitions();
    bool _hasTransitions() const;
    SBF_RC _StartFileLoading(FILE_INFO& file);
    void _release(FILE_INFO& file);
    void _cancelLoad(FILE_INFO& file);
    void _releaseDependency(FILE_INFO& dependency);

    SBF_RC _processRequest();
    void _wantLoaded(FILE_INFO& file);
    void _wantUnloaded(FILE_INFO& file);

    /// "Pending" when all that is queued is waiting.
    SBF_RC _parse(uint64_t deadline);
    SBF_RC _importFrom(FILE_INFO& file, uint64_t deadline, bool& hasImported);

    Tables _tables;
    Importing _importing;
    std::string _primaryPath;
    datamng::IAllocatorMap* _allocatorMap;
    std::vector<QueuedRequest> _requests;
    /// The files that are being read or imported, in the order of their arrival.
    std::vector<FILE_INFO*> _parseQueue;
    bool _isStalled = false;
};

} // namespace sbf2
