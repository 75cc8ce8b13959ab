/*
 * Keeps a sound compressed and unpacks it on demand. `Decode` opens the bytes once, to reject what
 * it can't play and to read length, channels and rate, then stores a copy of the file. `Samples`
 * opens that copy anew on each call and decodes all of it. Both go through a reader that serves
 * vorbisfile from memory by callbacks.
 */
#include "engine/audio/AudioClip.h"

#include "engine/core/Describe.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <bit>

namespace Engine {

namespace {

/// An open Ogg Vorbis file in memory.
class VorbisReader {
public:
    explicit VorbisReader(std::string_view bytes) : m_Bytes(bytes) {
        // The null is the close callback: the bytes belong to the caller, so there is nothing to
        // close.
        if (ov_open_callbacks(this, &m_File, nullptr, 0, {Read, Seek, nullptr, Tell}) != 0)
            throw ContentError("it is no Ogg Vorbis file");
    }
    // vorbisfile holds `this` as its source, so a copy would go on reading through the old object.
    VorbisReader(const VorbisReader&) = delete;
    ~VorbisReader() { ov_clear(&m_File); }

    OggVorbis_File* File() { return &m_File; }

private:
    static std::size_t Read(void* to, std::size_t size, std::size_t count, void* source) {
        auto& self = *static_cast<VorbisReader*>(source);
        // `copy` stops at the end of the bytes: with 10 left, a request for 4096 gives 10, and the
        // next one 0, which means end of file.
        const std::size_t copied = self.m_Bytes.copy(static_cast<char*>(to), size * count, self.m_At);
        self.m_At += copied;
        return copied / size;
    }

    static int Seek(void* source, ogg_int64_t offset, int whence) {
        auto& self = *static_cast<VorbisReader*>(source);
        const std::size_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? self.m_At : self.m_Bytes.size();
        // A negative offset works by unsigned wrap-around: 100 and -20 give 80. A target before
        // the start wraps to a huge number and fails the same test as one past the end.
        const std::size_t to = from + static_cast<std::size_t>(offset);
        if (to > self.m_Bytes.size())
            return -1;
        self.m_At = to;
        return 0;
    }

    static long Tell(void* source) { return static_cast<long>(static_cast<VorbisReader*>(source)->m_At); }

    std::string_view m_Bytes;
    std::size_t m_At = 0;
    OggVorbis_File m_File;
};

} // namespace

void AudioClip::Describe(TypeBuilder<AudioClip>& type) {
    type.Base<Asset>().Property("Length", &AudioClip::Length);
}

std::shared_ptr<AudioClip> AudioClip::Decode(const AssetSource& source) {
    VorbisReader reader(source.Bytes);
    const vorbis_info& info = *ov_info(reader.File(), -1);
    if (info.channels > 2)
        throw ContentError("it has more than two channels");
    auto clip = std::make_shared<AudioClip>();
    clip->m_File = source.Bytes;
    clip->m_Length = static_cast<float>(ov_time_total(reader.File(), -1));
    clip->m_Channels = info.channels;
    clip->m_SampleRate = static_cast<int>(info.rate);
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::Silence(float seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->m_Length = seconds;
    return clip;
}

std::vector<std::int16_t> AudioClip::Samples() const {
    std::vector<std::int16_t> samples;
    if (m_File.empty())
        return samples;
    VorbisReader reader(m_File);
    std::int16_t block[4096];
    long bytes = 0;
    // The result counts bytes, often fewer than the block holds: 4096 bytes are 2048 samples. Zero
    // (the end) and negative numbers (errors) both end the loop, and what was decoded so far is
    // kept.
    while ((bytes = ov_read(reader.File(), reinterpret_cast<char*>(block), sizeof block,
                            std::endian::native == std::endian::big, 2, 1, nullptr)) > 0)
        samples.insert(samples.end(), block, block + bytes / 2);
    return samples;
}

} // namespace Engine
