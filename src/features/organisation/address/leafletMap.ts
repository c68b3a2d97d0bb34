import { control, divIcon, map as createMap, marker as createMarker, tileLayer } from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { t } from '@/ui/translate'
import type { Point } from './mapServices'

interface MapOptions {
  tiles: string
  credit?: string
  /** The user clicks on a place. */
  onPick(point: Point): void
  /** The map's pictures don't come. */
  onFailure(): void
}

const world = { center: [25, 20], zoom: 1 } as const
const street = 15

/** Draws a map into the element. */
export function drawMap(element: HTMLElement, { tiles, credit, onPick, onFailure }: MapOptions) {
  const map = createMap(element, {
    ...{ center: [...world.center], zoom: world.zoom, scrollWheelZoom: false, zoomControl: false },
    // One finger scrolls the page, two move the map.
    dragging: !matchMedia('(pointer: coarse)').matches,
  })
  control.zoom({ zoomInTitle: t('CHART.ZOOM_IN'), zoomOutTitle: t('CHART.ZOOM_OUT') }).addTo(map)
  map.attributionControl.setPrefix(false)
  // The map takes the focus with each zoom: the page would move its buttons away from under the pointer.
  element.focus = () => HTMLElement.prototype.focus.call(element, { preventScroll: true })
  tileLayer(tiles, { attribution: credit, maxZoom: 19 }).on('tileerror', onFailure).addTo(map)
  map.on('click', ({ latlng }) => {
    const { lat, lng } = latlng.wrap()
    onPick({ latitude: Number(lat.toFixed(6)), longitude: Number(lng.toFixed(6)) })
  })

  const icon = divIcon({
    className: 'map-marker',
    html: '<i class="fas fa-location-dot" aria-hidden="true"></i>',
    iconSize: [24, 32],
    iconAnchor: [12, 32],
  })
  const marker = createMarker([0, 0], { icon, keyboard: false, interactive: false })

  return {
    /** Moves there only if the point isn't in sight. */
    mark(point: Point | undefined): void {
      marker.remove()
      if (!point) return
      const place = { lat: point.latitude, lng: point.longitude }
      marker.setLatLng(place).addTo(map)
      if (map.getZoom() < street - 3 || !map.getBounds().contains(place)) map.setView(place, street)
    },
    remove: () => map.remove(),
  }
}
