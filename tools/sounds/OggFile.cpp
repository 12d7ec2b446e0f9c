#include "OggFile.h"

#include <vorbis/vorbisenc.h>

#include <fstream>

namespace {

constexpr int kSerialNumber = 1;  // players only tell streams of one file apart by it
constexpr std::size_t kPortion = 4096;

void writePage(std::ofstream& file, const ogg_page& page) {
  file.write(reinterpret_cast<const char*>(page.header), page.header_len);
  file.write(reinterpret_cast<const char*>(page.body), page.body_len);
}

class Encoder {
 public:
  Encoder(const std::string& path, std::size_t channels, int sampleRate, double quality)
      : file(path, std::ios::binary) {
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, static_cast<long>(channels), sampleRate, static_cast<float>(quality)) != 0) {
      throw std::runtime_error("The encoder refuses the settings of " + path);
    }
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, kSerialNumber);
    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    for (auto& header : headers) ogg_stream_packetin(&stream, &header);
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;) writePage(file, page);
  }

  ~Encoder() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
  }

  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  /// No frames at all mean the end.
  void write(const Channels& channels, std::size_t begin, std::size_t count) {
    float** buffer = vorbis_analysis_buffer(&state, static_cast<int>(count));
    for (std::size_t c = 0; c < channels.size(); ++c) {
      for (std::size_t i = 0; i < count; ++i) buffer[c][i] = static_cast<float>(channels[c][begin + i]);
    }
    vorbis_analysis_wrote(&state, static_cast<int>(count));
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet) != 0;) ogg_stream_packetin(&stream, &packet);
      for (ogg_page page; ogg_stream_pageout(&stream, &page) != 0;) writePage(file, page);
    }
  }

  bool finish() { return file.flush().good(); }

 private:
  std::ofstream file;
  vorbis_info info{};
  vorbis_comment comment{};
  vorbis_dsp_state state{};
  vorbis_block block{};
  ogg_stream_state stream{};
};

}  // namespace

void writeOggFile(const std::string& path, const Channels& channels, int sampleRate, double quality) {
  Encoder encoder(path, channels.size(), sampleRate, quality);
  const std::size_t frames = channels[0].size();
  for (std::size_t begin = 0; begin < frames; begin += kPortion) {
    encoder.write(channels, begin, std::min(kPortion, frames - begin));
  }
  encoder.write(channels, frames, 0);
  if (!encoder.finish()) throw std::runtime_error(path + " cannot be written");
}
