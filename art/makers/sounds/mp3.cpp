/*
 * Encodes a whole clip in memory with LAME, then writes the bytes to a neighbour file and renames
 * that over the target. An error before the rename throws and leaves an older file at that path as
 * it was.
 */
#include "mp3.h"

#include <lame/lame.h>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace sounds {

void writeMp3(const Clip& clip, const std::filesystem::path& file) {
    const std::unique_ptr<lame_global_flags, int (*)(lame_t)> lame(lame_init(), lame_close);
    const int channels = static_cast<int>(clip.channels.size());
    lame_set_in_samplerate(lame.get(), static_cast<int>(rate));
    lame_set_out_samplerate(lame.get(), static_cast<int>(rate));
    lame_set_num_channels(lame.get(), channels);
    lame_set_mode(lame.get(), channels == 1 ? MONO : JOINT_STEREO);
    lame_set_VBR(lame.get(), vbr_mtrh);
    lame_set_VBR_quality(lame.get(), 3);
    lame_set_write_id3tag_automatic(lame.get(), 0);
    if (lame_init_params(lame.get()) < 0) throw std::runtime_error("lame takes no such clip");

    const float* left = clip.channels.front().data();
    // With one channel, front and back are the same samples, so there must be at least one.
    const float* right = clip.channels.back().data();
    // For 1000 samples this gives 21250 bytes: 1.25 for each sample, and spare room for the flush.
    std::vector<unsigned char> bytes(clip.length() * 5 / 4 + 20000);
    const int size = static_cast<int>(bytes.size());
    int written = lame_encode_buffer_ieee_float(
        lame.get(), left, right, static_cast<int>(clip.length()), bytes.data(), size);
    // A negative count is an error code; it skips the flush and reaches the check below.
    if (written >= 0)
        written += lame_encode_flush(lame.get(), bytes.data() + written, size - written);
    if (written <= 0) throw std::runtime_error("lame could not write " + file.filename().string());
    // The first frame holds the exact length; it is known only now.
    lame_get_lametag_frame(lame.get(), bytes.data(), bytes.size());

    const auto unfinished = std::filesystem::path(file).concat(".new");
    std::ofstream out(unfinished, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), written);
    out.close();
    // Closing writes out what is still buffered, so the check comes after it.
    if (!out) throw std::runtime_error("cannot write " + file.string());
    std::filesystem::rename(unfinished, file);
}

}  // namespace sounds
