#!/bin/sh
# Draws the sample videos again; needs ffmpeg with libvpx, libopus and drawtext.
set -e
cd "$(dirname "$0")"

# Colour, then one line a slide of two seconds.
slides() {
  colour=$1
  shift
  number=0
  filter="null"
  for words in "$@"; do
    from=$((number * 2))
    number=$((number + 1))
    during="enable='between(t,$from,$((from + 2))-0.04)'"
    filter="$filter,drawtext=font=DejaVu Sans:fontcolor=white:fontsize=88:x=48:y=70:text='$number':$during"
    filter="$filter,drawtext=font=DejaVu Sans:fontcolor=white:fontsize=30:x=48:y=200:text='$words':$during"
  done
  length=$((number * 2))
  inputs="-f lavfi -i color=c=$colour:s=640x360:r=12:d=$length -f lavfi -i sine=frequency=220:duration=$length"
  codecs="-c:v libvpx-vp9 -crf 40 -b:v 0 -g 12 -c:a libopus -b:a 16k -ac 1"
}

slides 0x0b5f73 'Dur ve düşün' 'Tehlikeyi ara' 'Riski değerlendir' 'Önlemini al' 'Güvenle çalış'
ffmpeg -loglevel error -y $inputs -vf "$filter" -filter:a volume=0.05 $codecs five-steps.webm

slides 0x23784a 'Kemerini kontrol et' 'Bağlantı noktanı seç' 'Her an bağlı kal'
ffmpeg -loglevel error -y $inputs -vf "$filter" -filter:a volume=0.05 $codecs \
  -f hls -hls_time 2 -hls_playlist_type vod -hls_segment_type fmp4 -hls_flags single_file \
  -hls_segment_filename harness.mp4 harness.m3u8
